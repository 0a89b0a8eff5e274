import {
  Component,
  type ComponentType,
  type ContextType,
  memo,
  type ReactNode,
  startTransition,
  useCallback,
  useDeferredValue,
  useEffect,
  useState,
} from 'react';
import { navigator } from '@/core/router/navigator';
import { EntryContext, type PageProps } from '@/core/router/page';
import styles from './page_view.module.css';
import { ErrorView, LoadingView } from './status_view';

/** Loads the code of one page when it is first opened, and again after a failure. */
export class PageCode {
  component: ComponentType<PageProps<never>> | undefined;
  private pending: Promise<void> | undefined;

  constructor(private readonly fetch: () => Promise<ComponentType<PageProps<never>>>) {}

  load(): Promise<void> {
    this.pending ??= this.fetch().then(
      (component) => {
        this.component = component;
      },
      (error: unknown) => {
        this.pending = undefined;
        throw error;
      },
    );
    return this.pending;
  }
}

interface PageViewProps {
  code: PageCode;
  args: unknown;
  /** Others are drawn bit by bit, so that the tap that opens them is answered at once. */
  atOnce?: boolean;
}

/** A page, or what stands for it while its code is on its way. What is around it may be drawn anew without it. */
export const PageView = memo(({ code, args, atOnce = false }: PageViewProps) => {
  const [Page, setPage] = useState(() => code.component);
  const [failed, setFailed] = useState(false);

  const load = useCallback(() => {
    setFailed(false);
    code.load().then(
      () => startTransition(() => setPage(() => code.component)),
      () => setFailed(true),
    );
  }, [code]);
  // Also when the code came after this was drawn: somebody else may have fetched it.
  const isWaiting = !Page;
  const hasBegun = useDeferredValue(true, atOnce);
  useEffect(() => {
    if (isWaiting) load();
  }, [isWaiting, load]);

  if (Page)
    return (
      hasBegun && (
        <PageGuard>
          <Page args={args as never} />
        </PageGuard>
      )
    );
  return (
    <div className={styles.waiting} data-testid="page-without-code">
      {failed ? <ErrorView text="页面加载失败，请检查网络" retry={load} /> : <LoadingView />}
    </div>
  );
});

/** A page that fails while it is drawn takes no other one with it. */
class PageGuard extends Component<{ children: ReactNode }, { failed: boolean }> {
  static override contextType = EntryContext;
  declare context: ContextType<typeof EntryContext>;
  override state = { failed: false };

  static getDerivedStateFromError(): { failed: boolean } {
    return { failed: true };
  }

  override render(): ReactNode {
    if (!this.state.failed) return this.props.children;
    const entry = this.context;
    const action =
      navigator.canPop && entry
        ? { text: '返回', run: () => entry.close() }
        : { text: '重新加载', run: () => this.setState({ failed: false }) };
    return (
      <div className={styles.waiting}>
        <ErrorView text="页面出现异常" action={action} />
      </div>
    );
  }
}
