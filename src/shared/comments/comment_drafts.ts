import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { LocalStorage } from '@/core/storage/local_storage';
import { wait } from '@/core/utils/wait';

/** So many wait at once; the oldest makes room. */
const most = 30;
const pause = 500;

let isSaving = false;

/** Nothing is written with every letter. */
async function saveSoon(): Promise<void> {
  if (isSaving) return;
  isSaving = true;
  await wait(pause);
  isSaving = false;
  await LocalStorage.save('comment_drafts', JSON.stringify([...LocalHistoryStore.commentDrafts]));
}

/** What was begun and not sent, by what it is about. It waits for its person, also through a restart. */
export const CommentDrafts = {
  of: (about: string): string => LocalHistoryStore.commentDrafts.get(about) ?? '',

  /** An empty text leaves nothing behind. */
  keep(about: string, text: string): void {
    if (text === this.of(about)) return;
    const others = [...LocalHistoryStore.commentDrafts].filter(([each]) => each !== about);
    LocalHistoryStore.commentDrafts = new Map(text === '' ? others : [...others, [about, text] as const].slice(-most));
    void saveSoon().catch(() => {});
  },
};
