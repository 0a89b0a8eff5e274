import { type ReactNode, useEffect } from 'react';
import { type EntrySpec, navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { PageCode, PageView } from '@/shared/widgets/page_view';
import { notYetPages } from '../not_yet';
import { NotYetPage, NotYetTab } from '../not_yet_page';
import { argumentsOf, routeTable, transitions } from './route_table';

const codes = new Map<string, PageCode>();

function codeOf(name: string): PageCode {
  let code = codes.get(name);
  if (!code) {
    code = new PageCode(routeTable[name] ?? (async () => NotYetPage));
    codes.set(name, code);
  }
  return code;
}

/** Names that nobody but the client itself may open. */
const closed = new Set(['/', '/ad', '/env_switch', '/my/mode']);

/** Turns a route name and its arguments into a page. It checks neither sign-in nor arguments. */
export const AppRouter = {
  get names(): string[] {
    return [...new Set([...Object.keys(routeTable), ...Object.keys(notYetPages)])].filter((name) =>
      name.startsWith('/'),
    );
  },

  has: (name: string): boolean =>
    name.startsWith('/') && (Object.hasOwn(routeTable, name) || Object.hasOwn(notYetPages, name)),

  /** Whether a link of the service, an advertisement or a web page may name this page. */
  isOpenToLinks: (name: string): boolean => AppRouter.has(name) && !closed.has(name),

  onGenerateRoute(name: string, args: unknown): EntrySpec | undefined {
    if (!this.has(name)) return undefined;
    const code = codeOf(name);
    const built = Object.hasOwn(routeTable, name);
    const given = built ? (argumentsOf[name] ?? ((same) => same))(args) : name;
    return {
      kind: 'page',
      name,
      args,
      transition: transitions[name],
      view: () => <PageView code={code} args={given} />,
    };
  },

  /** A page as a tab of the home shell. */
  tab(name: string): ReactNode {
    if (!Object.hasOwn(routeTable, name)) return <NotYetTab name={name} />;
    return <PageView code={codeOf(name)} args={undefined} />;
  },

  onUnknownRoute: (name: string, args: unknown): EntrySpec => ({
    kind: 'page',
    name,
    args,
    transition: 'none',
    view: () => <UnknownRouteFallback />,
  }),

  /** Loads a page's code before it is needed. */
  prefetch: (name: string): Promise<void> =>
    codeOf(name)
      .load()
      .catch(() => {}),

  install(): void {
    navigator.routes = {
      page: (name, args) => this.onGenerateRoute(name, args) ?? this.onUnknownRoute(name, args),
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
