/*
 * Holds a draft while it is being written and keeps its limits on pictures, tags and the size of
 * files. The first load of the tags starts on construction and can be repeated; choices that the
 * service no longer offers are dropped then. Methods put new arrays and maps into the state
 * instead of changing the old ones, and `ThreadPublisher` relies on this to tell whether the
 * pictures are still the same.
 */
import { CommunityAPI } from '@/core/services/api/api_community';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { anyText, isObject, looseInt } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { ToastService } from '@/kit/toast/toast_service';
import type { PickedFile } from '@/platform/contract/phone';

export const mostPictures = 18;
export const mostTags = 20;
export const longestTitle = 255;
/**
 * Bytes. The comparison is strict, so a GIF of exactly this size is accepted.
 */
const largestGif = 5_242_848;
/**
 * 1,048,576 bytes, which puts the limit for a video at 1,048,576,000.
 */
const megabyte = 1 << 20;
/** Megabytes. */
const largestVideo = 1000;

export interface ThreadDraft {
  /** The board's id; -1 until one is chosen. */
  category: number;
  title: string;
  content: string;
  /** Files of the phone. Pictures and a video never stand together. */
  pictures: readonly string[];
  video: string | undefined;
  /** Seconds of the video; 0 until it has told them. */
  duration: number;
  /** In the order in which they were chosen. */
  tagIds: readonly number[];
  /** What the service offers: id → name. */
  tags: ReadonlyMap<number, string>;
  /**
   * 'failed' says nothing about `tags`, which keeps what an earlier load brought.
   */
  tagLoading: 'loading' | 'failed' | 'done';
  isPublishing: boolean;
}

/** What somebody writes before it is a post. */
export class ThreadEditController extends Store<ThreadDraft> {
  constructor() {
    super({
      category: -1,
      title: '',
      content: '',
      pictures: [],
      video: undefined,
      duration: 0,
      tagIds: [],
      tags: new Map(),
      tagLoading: 'done',
      isPublishing: false,
    });
    // Works only because `tagLoading` starts as 'done'; with 'loading' the call would return at
    // once.
    void this.loadTags();
    void UserSessionService.updateUserPermission();
  }

  async loadTags(): Promise<void> {
    if (this.state.tagLoading === 'loading') return;
    this.set({ tagLoading: 'loading' });
    const { code, data } = await CommunityAPI.getTags();
    if (code !== 1 || !Array.isArray(data?.list)) return this.set({ tagLoading: 'failed' });
    const tags = new Map<number, string>();
    for (const tag of (data.list as unknown[]).filter(isObject)) {
      // An id that cannot be read becomes 0 and is left out below, as is a tag whose name is
      // blank.
      const [id, name] = [looseInt(tag.id) ?? 0, anyText(tag.tag_name).trim()];
      if (id > 0 && name !== '') tags.set(id, name);
    }
    // The chosen ids are read after the answer has come, not before the request. With 1, 19 and 20
    // chosen and only 19 to 21 offered, 19 and 20 remain.
    this.set({ tags, tagIds: this.state.tagIds.filter((id) => tags.has(id)), tagLoading: 'done' });
  }

  toggleTag(id: number): void {
    const { tagIds } = this.state;
    // Letting go is looked at before the limit, so a chosen tag can still be dropped when there
    // are 20.
    if (tagIds.includes(id)) this.set({ tagIds: tagIds.filter((one) => one !== id) });
    else if (tagIds.length >= mostTags) ToastService.show(`最多选择 ${mostTags} 个标签`);
    else this.set({ tagIds: [...tagIds, id] });
  }

  async selectImages(): Promise<void> {
    // With 16 pictures there, the picker is told to give at most 2.
    const limit = mostPictures - this.state.pictures.length;
    if (limit <= 0) return ToastService.show(`最多只能选择${mostPictures}张图片`);
    // The text returned is the reason for refusing a file, and undefined lets it in. Other types
    // have no limit of size here.
    const faultOf = ({ type, size }: Pick<PickedFile, 'type' | 'size'>) =>
      type === 'image/gif' && size > largestGif ? 'gif动图不能大于5M' : undefined;
    const wish = { many: true, limit, quality: 80, maxWidth: 1920, maxHeight: 1920, faultOf };
    this.addPictures(await PickedFiles.pictures(wish));
  }

  async takePhoto(): Promise<void> {
    if (this.state.pictures.length >= mostPictures) return ToastService.show(`最多只能添加${mostPictures}张图片`);
    const wish = { source: 'camera', maxWidth: 1080, maxHeight: 1920, quality: 75 } as const;
    this.addPictures(await PickedFiles.pictures(wish, { loading: '正在打开相机...' }));
  }

  private addPictures(picked: readonly PickedFile[]): void {
    const pictures = [...this.state.pictures, ...picked.map(({ path }) => path)];
    // The list is read after the picking, and the cut holds the limit whatever was handed over: 17
    // and 2 make 19, and the last is dropped.
    this.set({ pictures: pictures.slice(0, mostPictures) });
  }

  removePicture(index: number): void {
    // `toSpliced` copies, where `splice` would change the very array that a running publication
    // compares with.
    this.set({ pictures: this.state.pictures.toSpliced(index, 1) });
  }

  async selectVideo(source: 'camera' | 'gallery'): Promise<void> {
    const film = await PickedFiles.video({ source });
    if (!film) return;
    const size = film.size / megabyte;
    // Checked before the question below, so nobody agrees to lose their pictures for a film that
    // is then refused.
    if (size > largestVideo) {
      const message = `视频文件过大，不能超过${largestVideo}MB\n（当前${size.toFixed(1)}MB）`;
      return ToastService.show(message, { length: 'long' });
    }
    const question = { title: '提示', text: '选择视频后将清空已选择的图片，是否继续？', yes: '继续' };
    if (this.state.pictures.length > 0 && !(await KxDialog.ask(question))) return;
    // Set in one step, so no state in between shows the film beside the pictures. The seconds go
    // back to 0 because they belonged to the film before.
    this.set({ video: film.path, duration: 0, pictures: [] });
  }

  async removeVideo(): Promise<void> {
    if (await KxDialog.ask({ title: '确认', text: '确认删除视频？', yes: '删除' })) this.dropVideo();
  }

  dropVideo(): void {
    this.set({ video: undefined, duration: 0 });
  }

  /** Whoever has begun is asked first. */
  async mayLeave(): Promise<boolean> {
    const { title, content, pictures, video } = this.state;
    // A chosen board or tags alone do not count as something begun, so leaving then asks nothing.
    const isEmpty = title === '' && content === '' && pictures.length === 0 && !video;
    return isEmpty || KxDialog.ask({ text: '确定要退出发布吗？' });
  }
}
