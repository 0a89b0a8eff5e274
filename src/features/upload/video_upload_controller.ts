import { reasonOf, withReason } from '@/core/errors/reason_of';
import { SessionStore } from '@/core/globals/session_store';
import type { Entry } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { wait } from '@/core/utils/wait';
import type { UserPermission } from '@/domain/models/user';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { choose } from '@/kit/dialogs/sheet';
import { ToastService } from '@/kit/toast/toast_service';
import { doOnce } from '@/shared/once/once';
import { VideoSender } from '@/shared/uploading/video_sender';

export const shortestVideo = 15;
/** Seconds; longer films are long videos. */
const longestShort = 360;

/** In yuan; 0 is free. */
const prices: Record<'short' | 'long', readonly number[]> = { short: [0, 2, 3, 4], long: [0, 3, 4, 5, 6] };
export const yuan = (price: number): string => (price === 0 ? '免费' : `${price}元`);
/** Seconds of a paid video that anyone may watch. */
export const previews = { 10: '10秒', 30: '30秒', 60: '1分钟', 120: '2分钟' } as const;

interface VideoForm {
  title: string;
  tags: readonly string[];
  /** In yuan. */
  price: number;
  /** In seconds. */
  preview: keyof typeof previews;
  isShort: boolean;
  /** Seconds; 0 until the film has told it. */
  duration: number;
  isAllowed: 'unknown' | 'known' | 'failed';
  isPublishing: boolean;
}

/** How many videos of a kind may still be published today. */
export const leftOf = (rights: UserPermission, isShort: boolean) =>
  isShort
    ? { free: rights.can_upload_free_short, paid: rights.can_upload_paid_short }
    : { free: rights.can_upload_free_long, paid: rights.can_upload_paid_long };

/** What this person may sell. */
export function paidRule(rights: UserPermission, isShort: boolean): string {
  if ((BlocObj.user.currentUser?.vip_level ?? 0) === 0) return '普通用户不可上传收费视频';
  const kind = isShort ? '短视频' : '长视频';
  if (!rights.is_loaded) return `暂时无法确认可上传几个收费${kind}`;
  const { paid } = leftOf(rights, isShort);
  if (paid > 0) return `可上传${paid}个收费${kind}`;
  return rights.free_to_paid > 0
    ? `每上传${rights.free_to_paid}个免费${kind}并审核通过才可上传一个收费${kind}`
    : `今日可发布的收费${kind}已用完`;
}

/** One film on its way to its viewers. */
export class VideoUploadController extends Store<VideoForm> {
  readonly sender = new VideoSender();

  constructor(readonly file: string) {
    super({
      title: '',
      tags: [],
      price: 0,
      preview: 30,
      isShort: true,
      duration: 0,
      isAllowed: 'unknown',
      isPublishing: false,
    });
    void this.checkRights();
  }

  readonly hasWords = (): boolean => this.state.title.trim() !== '' || this.state.isPublishing;

  /**
   * The film has told its length, which decides what it is; false when it is too short to be published. Some
   * recordings do not know theirs and say 0: they count as long.
   */
  measure(seconds: number): boolean {
    const duration = Math.trunc(seconds);
    const isKnown = seconds > 0;
    // Whoever has seen everything for nothing buys nothing.
    this.set({ duration, isShort: isKnown && duration <= longestShort, preview: isKnown && duration <= 30 ? 10 : 30 });
    return !isKnown || duration >= shortestVideo;
  }

  private get mayBeFree(): boolean {
    return leftOf(SessionStore.userPermission, this.state.isShort).free > 0;
  }

  async choosePrice(title = '视频定价'): Promise<void> {
    const { isShort, price } = this.state;
    const offered = prices[isShort ? 'short' : 'long'].filter((value) => value > 0 || this.mayBeFree);
    const choices = offered.map((value) => ({ value, label: yuan(value) }));
    const chosen = await choose<number>(title, choices, price);
    if (chosen !== undefined) this.set({ price: chosen });
  }

  /** The page that follows takes the place of this one's entry. */
  async publish(entry: Entry): Promise<void> {
    if (this.state.isPublishing) return;
    if (this.state.title.trim() === '') return ToastService.show('请填写视频标题');
    // The service would refuse it only once it had the whole film.
    if (this.state.price === 0 && !this.mayBeFree) return this.choosePrice('今日免费次数已用完，请定价');
    this.set({ isPublishing: true });
    try {
      const md5 = await this.sender.send(this.file, this.state.isShort);
      if (md5 !== undefined && !this.disposed) await runWithLoading('正在提交...', () => this.register(md5, entry));
    } catch (error) {
      if (!this.disposed) KxDialog.alert(reasonOf(error, '视频发布失败'));
    } finally {
      this.set({ isPublishing: false });
    }
  }

  /** Nothing more leaves the phone; resolves when that is so. */
  async cancel(): Promise<void> {
    this.sender.cancel();
    await runWithLoading('终止上传...', async () => {
      while (this.state.isPublishing && !this.disposed) await wait(100);
    });
  }

  override dispose(): void {
    this.sender.dispose();
    super.dispose();
  }

  private async checkRights(): Promise<void> {
    const isFresh = await UserSessionService.updateUserPermission();
    const isKnown = isFresh || SessionStore.userPermission.is_loaded;
    if (!isKnown) ToastService.error('权限检查失败，请重试');
    this.set({ isAllowed: isKnown ? 'known' : 'failed' });
  }

  private async register(md5: string, entry: Entry): Promise<void> {
    const { isShort, tags, price, preview } = this.state;
    const title = this.state.title.trim();
    const sent = await doOnce({ kind: 'own film', title, isLong: !isShort, md5, tags, price: price * 100, preview });
    if (sent?.state === 'unclear') {
      void sent.end?.then(({ state }) => state === 'done' && this.leave(entry));
      return KxDialog.alert(sent.reason, { until: sent.end });
    }
    if (sent?.state !== 'done') throw new Error(withReason('视频发布失败', sent?.reason));
    this.leave(entry);
  }

  private leave(entry: Entry): void {
    const type = this.state.isShort ? 'shortvideo' : 'longvideo';
    void this.sender.forget();
    entry.replace('/success', {
      title: '发布成功',
      content: '视频已成功投递，我们将尽快审核',
      okText: '再发布一个',
      cancelText: '我的作品',
      cancelCallback: (success: Entry) => success.leadTo('/my/works', { type }),
    });
  }
}
