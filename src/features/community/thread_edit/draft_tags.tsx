/*
 * Shows the tags according to how their loading stands: a waiting sign, a retry button, nothing,
 * or the list. Retrying and refreshing are the same call to `loadTags`, and a press on a tag goes
 * to the form, which keeps the limit.
 */
import { RefreshCw } from 'lucide-react';
import { useStore } from '@/core/state/use_store';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './draft_tags.module.css';
import { mostTags, type ThreadEditController } from './thread_edit_controller';

/** The service's tags, of which the post may have some. */
export function DraftTags({ form }: { form: ThreadEditController }) {
  const { tags, tagIds, tagLoading } = useStore(form);
  // The list makes way during a refresh, but the chosen ids stay in the form and are marked again
  // afterwards.
  if (tagLoading === 'loading') return <i className={styles.loading} role="status" aria-label="标签加载中" />;
  if (tagLoading === 'failed')
    return (
      <Button look="plain" size="small" className={styles.retry} onClick={() => void form.loadTags()}>
        标签加载失败，点击重试
      </Button>
    );
  // When the service offers no tags, the heading and the refresh button are left out as well.
  if (tags.size === 0) return null;
  return (
    <section className={styles.tags}>
      <header>
        <h2>
          标签
          <span>
            （选填） {tagIds.length}/{mostTags}
          </span>
        </h2>
        <IconButton label="刷新标签" onClick={() => void form.loadTags()}>
          <Icon of={RefreshCw} size={16} />
        </IconButton>
      </header>
      <div>
        {[...tags].map(([id, name]) => (
          <button key={id} type="button" aria-pressed={tagIds.includes(id)} onClick={() => form.toggleTag(id)}>
            {name}
          </button>
        ))}
      </div>
    </section>
  );
}
