/*
 * Takes a draft from the button press to the success page: it checks the draft, uploads its files,
 * sends the post and reports what went wrong. `publish` guards the run, `send` holds the dialog
 * and the wakelock meanwhile, and `sendFiles` races the uploads against the person's wish to stop.
 * Two pieces of state steer this: `isPublishing` in the form keeps out a second run, and `stop` in
 * the publisher is what the cancel button in `Progress` pulls.
 */
import { reasonOf } from '@/core/errors/reason_of';
import { Errand } from '@/core/router/errand';
import { type Entry, navigator } from '@/core/router/navigator';
import { CommunityAPI } from '@/core/services/api/api_community';
import { WakelockOwner } from '@/core/services/device/screen';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { useStore } from '@/core/state/use_store';
import { isNovelBoard } from '@/data/repositories/novel_repository';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { doOnce } from '@/shared/once/once';
import { mayPostToday } from '@/shared/threads/publishing';
import { SendingRing } from '@/shared/uploading/sending_ring';
import { VideoSender } from '@/shared/uploading/video_sender';
import styles from './publish_thread.module.css';
import { longestTitle, type ThreadDraft, type ThreadEditController } from './thread_edit_controller';

/**
 * Requests for one picture, the first included, before publishing is given up.
 */
const tries = 3;

/** Why the draft cannot be published yet. */
function faultOf({ category, title, content, pictures, video }: ThreadDraft): string | undefined {
  if (isNovelBoard(category) && title.trim() === '') return '请输入小说标题';
  // Only the first fault is told, so an empty draft without a board hears of the missing content
  // before the missing board.
  if (content === '' && pictures.length === 0 && !video) return '没有需要发布的动态内容';
  if (category < 0) return '请选择要发布到的版块';
  // The service counts code points.
  return [...title.trim()].length > longestTitle ? `标题不能超过 ${longestTitle} 字` : undefined;
}

interface PublisherState {
  /** Files are on their way; ending that costs nobody anything. */
  stop: AbortController | undefined;
}

/** Brings a draft to the service, and the person to the page that says so; a draft that is refused stays as it is. */
export class ThreadPublisher extends Store<PublisherState> {
  private readonly sender = new VideoSender();
  /** What the service has of this draft's pictures, by their files. */
  private readonly sent = new Map<string, object>();

  constructor(private readonly form: ThreadEditController) {
    super({ stop: undefined });
  }

  async publish(entry: Entry): Promise<void> {
    const { form } = this;
    if (form.state.isPublishing) return;
    // Set before the first `await`, so a second press finds it at once. The `finally` below clears
    // it on the early returns too.
    form.set({ isPublishing: true });
    try {
      if (!(await mayPostToday(new Errand()))) return;
      // Read after the wait above, so the check sees the draft as it is now. Nothing is awaited
      // before `send` gets the state, so what was checked is what is sent.
      const fault = faultOf(form.state);
      if (fault) return ToastService.show(fault);
      if (await this.send(form.state, entry)) this.leave(entry);
    } catch (error) {
      // Whoever was signed out meanwhile reads why in a dialog of its own.
      if (entry.isOpen && BlocObj.user.isLogin) KxDialog.alert(reasonOf(error, '发布失败'));
    } finally {
      form.set({ isPublishing: false });
    }
  }

  override dispose(): void {
    this.sender.dispose();
    super.dispose();
  }

  /** False when it was stopped, and while nobody knows whether it has arrived; fails in people's words. */
  private async send(draft: ThreadDraft, entry: Entry): Promise<boolean> {
    const { category, title, content, pictures, video, tagIds } = draft;
    const hasFiles = pictures.length > 0 || video !== undefined;
    const view = () => <Progress publisher={this} sender={this.sender} hasFiles={hasFiles} />;
    // It cannot be dismissed, so the way out is the cancel button, which is drawn only for a draft
    // with files.
    const dialog = navigator.open({ kind: 'dialog', name: 'publishing', dismissible: false, view });
    // The publisher itself is the holder, and the `finally` must release with the same object.
    WakelockOwner.acquire(this);
    try {
      const media = await this.sendFiles(draft);
      if (!media) return false;
      // By now `sendFiles` has cleared `stop`, so the post itself can no longer be cancelled.
      const sent = await doOnce({ kind: 'post', category, content, title, tag_ids: tagIds, media });
      if (sent?.state === 'done') return true;
      if (sent?.state === 'unclear') {
        // This may settle long after `send` has returned false. It leads away only if the draft is
        // still the one that was sent, so that newer writing is not replaced by the success page.
        void sent.end?.then(({ state }) => state === 'done' && this.isStill(draft) && this.leave(entry));
        KxDialog.alert(sent.reason, { until: sent.end });
        return false;
      }
      // After a refusal the next try uploads the pictures anew; after a stop or a failed upload,
      // those already there are used again.
      this.sent.clear();
      throw new Error(`发布失败：${sent?.reason || '未知原因'}`);
    } finally {
      WakelockOwner.release(this);
      dialog.close();
    }
  }

  /** Undefined as soon as the person has stopped it. */
  private async sendFiles({ pictures, video }: ThreadDraft): Promise<object[] | undefined> {
    const stop = new AbortController();
    const { signal } = stop;
    // Resolves instead of rejecting, so a stop comes out of the race as undefined and not as an
    // error.
    const stopped = new Promise<undefined>((resolve) => signal.addEventListener('abort', () => resolve(undefined)));
    const send = async () => {
      const media: object[] = [];
      // One after the other, which keeps the media in the draft's order. After a stop no further
      // picture is begun, but one under way may still finish and be remembered in `sent`.
      for (const picture of pictures) if (!signal.aborted) media.push(await this.sendPicture(picture));
      const film = video && (await this.sender.send(video, true));
      if (video && !film) throw new Error('视频上传失败');
      return film ? [...media, { name: film, format: 'video' }] : media;
    };
    signal.addEventListener('abort', () => this.sender.cancel());
    this.set({ stop });
    try {
      return await Promise.race([send(), stopped]);
    } finally {
      this.set({ stop: undefined });
    }
  }

  /** Nobody has begun to write something else. */
  private isStill({ title, content, pictures, video }: ThreadDraft): boolean {
    const { state } = this.form;
    // Pictures are compared by identity, which works because the form puts a new array in place at
    // each change.
    return state.title === title && state.content === content && state.pictures === pictures && state.video === video;
  }

  private async sendPicture(file: string): Promise<object> {
    // A file already in `sent` costs no request. Otherwise the loop ends with the first answer
    // that has code 1 and a path, or after three without one.
    for (let attempt = 0; attempt < tries && !this.sent.has(file); attempt++) {
      const { code, data } = await CommunityAPI.uploadImage(file);
      if (code !== 1 || !data?.path) continue;
      const { path, md5 } = data;
      this.sent.set(file, { name: md5 || path, format: 'image', path, url: path, image: path });
    }
    const picture = this.sent.get(file);
    if (!picture) throw new Error('图片上传失败，请重试');
    return picture;
  }

  private leave(entry: Entry): void {
    void this.sender.forget();
    entry.replace('/success', {
      title: '已提交审核',
      content: '审核通过后，其他用户可看到这条动态',
      okText: '查看我的动态',
      cancelText: '关闭',
      okCallback: (page: Entry) => page.leadTo('/my/works', { type: 'thread' }),
    });
    void UserSessionService.updateUserPermission();
  }
}

interface ProgressProps {
  publisher: ThreadPublisher;
  sender: VideoSender;
  hasFiles: boolean;
}

/** Files may take long: until they are there, the draft can be had back. */
function Progress({ publisher, sender, hasFiles }: ProgressProps) {
  // Undefined before the uploads begin and after they end, so the button is there but disabled in
  // both stretches.
  const stop = useStore(publisher, (state) => state.stop);
  return (
    <div className={styles.progress}>
      <SendingRing sender={sender} otherwise="发布中..." />
      {hasFiles && (
        <Button look="plain" wide disabled={!stop} onClick={() => stop?.abort()}>
          取消发布
        </Button>
      )}
    </div>
  );
}
