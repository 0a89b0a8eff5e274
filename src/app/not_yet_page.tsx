import type { PageProps } from '@/core/router/page';
import { Scaffold } from '@/shared/widgets/scaffold';
import { EmptyView } from '@/shared/widgets/status_view';
import { notYetPages } from './not_yet';

const texts = (name: string) => notYetPages[name] ?? [name, ''];

/** Stands for a page that is still to be built. */
export function NotYetPage({ args: name }: PageProps<string>) {
  const [title, content] = texts(name);
  return (
    <Scaffold title={title}>
      <EmptyView text={`${content}：这一页还在建设中`} />
    </Scaffold>
  );
}

/** The same for a tab of the home shell, which has no way back. */
export function NotYetTab({ name }: { name: string }) {
  const [title, content] = texts(name);
  return (
    <div style={{ display: 'flex', height: '100%', padding: 'var(--safe-top) 0 var(--safe-bottom)' }}>
      <div style={{ display: 'flex', flex: 1, background: 'var(--page)' }}>
        <EmptyView text={`${title}：${content}，正在建设中`} />
      </div>
    </div>
  );
}
