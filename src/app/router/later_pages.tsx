import { notYetPages } from '../not_yet';
import { NotYetPage, NotYetTab } from '../not_yet_page';
import { type PageFetch, routeTable } from './route_table';

export const laterNames: readonly string[] = [...Object.keys(routeTable), ...Object.keys(notYetPages)];

/** How a page comes that no start shows; undefined when there is none of this name. */
export function laterPage(name: string, asTab: boolean): PageFetch | undefined {
  if (Object.hasOwn(routeTable, name)) return routeTable[name];
  if (!Object.hasOwn(notYetPages, name)) return undefined;
  return async () => () => (asTab ? <NotYetTab name={name} /> : <NotYetPage args={name} />);
}
