import { type ReactNode, useEffect } from 'react';
import { type EntrySpec, navigator, type Transition } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import type { Incomplete } from '@/core/router/routes';
import { PageCode, PageView } from '@/kit/widgets/page_view';
import type { PageFetch } from './route_table';
import { startPages, transitions } from './start_pages';

const codes = new Map<string, PageCode>();
/** Comes once a page is opened that no start shows. */
const loadTable = async () => (await import('./route_table')).routeTable;

function codeOf(name: string): PageCode {
  let code = codes.get(name);
  if (!code) {
    code = new PageCode(async () => {
      const table: object = Object.hasOwn(startPages, name) ? startPages : await loadTable();
      return Object.hasOwn(table, name) ? (table as Record<string, PageFetch>)[name]!() : UnknownRouteFallback;
    });
    codes.set(name, code);
  }
  return code;
}

/** Names that nobody but the client itself may open; some say how something ended that did not take place. */
const closed = new Set(['/', '/ad', '/env_switch', '/my/mode', '/success', '/pay_success', '/pay_card']);

const incomplete: ReadonlySet<string> = new Set<Incomplete>([
  '/ai/role_detail',
  '/ai/session_list',
  '/ai/chat',
  '/game/play',
]);

/** Turns a route name and its arguments into a page. It checks neither sign-in nor arguments. */
export const AppRouter = {
  async names(): Promise<string[]> {
    const names = [...Object.keys(startPages), ...Object.keys(await loadTable())];
    return names.filter((name) => name.startsWith('/'));
  },

  /** Whether a link of the service, an advertisement or a web page may name this page. */
  isOpenToLinks: async (name: string): Promise<boolean> =>
    !closed.has(name) && !incomplete.has(name) && (await AppRouter.names()).includes(name),

  /** A name without a page leads back at once. */
  onGenerateRoute(name: string, args: unknown): EntrySpec {
    const code = codeOf(name);
    const transition = (transitions as Readonly<Record<string, Transition>>)[name];
    const isIncomplete = args === undefined && incomplete.has(name);
    // Nobody has tapped for the pages of the start.
    const atOnce = Object.hasOwn(startPages, name);
    const view = () => (isIncomplete ? <UnknownRouteFallback /> : <PageView code={code} args={args} atOnce={atOnce} />);
    return { kind: 'page', name, args, transition, view };
  },

  /** A page as a tab of the home shell. */
  tab: (name: string): ReactNode => <PageView code={codeOf(name)} args={undefined} />,

  /** Loads a page's code before it is needed. */
  prefetch: (name: string): Promise<void> =>
    codeOf(name)
      .load()
      .catch(() => {}),

  /** Finds out where every other page is, so that the first tap need not. */
  prepare: (): Promise<unknown> => loadTable().catch(() => {}),

  install(): void {
    navigator.routes = {
      page: (name, args) => this.onGenerateRoute(name, args),
      tab: (name) => this.tab(name),
      prefetch: this.prefetch,
      isOpenToLinks: this.isOpenToLinks,
    };
  },
};

/** Leads back at once to where the person was. */
function UnknownRouteFallback() {
  const entry = useEntry();
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      if (navigator.canPop) entry.close();
      else entry.replace('/index');
    });
    return () => cancelAnimationFrame(frame);
  }, [entry]);
  return null;
}
