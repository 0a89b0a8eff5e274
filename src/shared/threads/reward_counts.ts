import { useSyncExternalStore } from 'react';
import { ChangeNotifier } from '@/core/state/notifier';
import type { Thread } from '@/domain/models/community';

/** How often posts were rewarded here since their records were fetched: every view of a record agrees. */
class RewardCounts extends ChangeNotifier {
  private readonly given = new WeakMap<Thread, number>();

  of(thread: Thread): number {
    return thread.ext_info.reward_count + (this.given.get(thread) ?? 0);
  }

  add(thread: Thread): void {
    this.given.set(thread, (this.given.get(thread) ?? 0) + 1);
    this.notify();
  }
}

export const rewardCounts = new RewardCounts();

export const useRewardCount = (thread: Thread): number =>
  useSyncExternalStore(rewardCounts.subscribe, () => rewardCounts.of(thread));
