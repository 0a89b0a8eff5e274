import { type ReactNode, useEffect } from 'react';
import { type EntrySpec, navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { PageCode, PageView } from '@/shared/widgets/page_view';
import { argumentsOf, startPages, transitions } from './start_pages';

const codes = new Map<string, PageCode>();
/** There once a page was opened that no start shows. */
let later: typeof import('./later_pages') | undefined;
const loadLater = async () => {
  later ??= await import('./later_pages');
  return later;
};

function codeOf(name: string, asTab = false): PageCode {
  let code = codes.get(name);
  if (!code) {
    code = new PageCode(async () => {
      const fetch = startPages[name] ?? (await loadLater()).laterPage(name, asTab);
      return fetch ? fetch() : UnknownRouteFallback;
    });
    codes.set(name, code);
  }
  return code;
}

/** Names that nobody but the client itself may open. */
const closed = new Set(['/', '/ad', '/env_switch', '/my/mode']);

/** Turns a route name and its arguments into a page. It checks neither sign-in nor arguments. */
export const AppRouter = {
  async names(): Promise<string[]> {
    const names = [...Object.keys(startPages), ...(await loadLater()).laterNames];
    return names.filter((name) => name.startsWith('/'));
  },

  /** Whether a link of the service, an advertisement or a web page may name this page. */
  isOpenToLinks: async (name: string): Promise<boolean> =>
    !closed.has(name) && (await AppRouter.names()).includes(name),

  /** A name without a page leads back at once. */
  onGenerateRoute(name: string, args: unknown): EntrySpec {
    const code = codeOf(name);
    const given = (argumentsOf[name] ?? ((same) => same))(args);
    const transition = transitions[name];
    return { kind: 'page', name, args, transition, view: () => <PageView code={code} args={given} /> };
  },

  /** A page as a tab of the home shell. */
  tab: (name: string): ReactNode => <PageView code={codeOf(name, true)} args={undefined} />,

  /** Loads a page's code before it is needed. */
  prefetch: (name: string): Promise<void> =>
    codeOf(name)
      .load()
      .catch(() => {}),

  /** Finds out where every other page is, so that the first tap need not. */
  prepare: (): Promise<unknown> => loadLater().catch(() => {}),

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
