import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import type { Thread, ThreadMedia } from '@/domain/models/community';
import { protectedPicture } from '@/domain/protected_picture';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { showImageView } from '@/kit/pictures/image_view';

const isFilm = ({ format }: ThreadMedia) => format === 'video';

export const picturesOf = (thread: Thread): readonly ThreadMedia[] =>
  thread.media_list.filter((media) => !isFilm(media));

export const hasFilm = (thread: Thread): boolean => Boolean(thread.video_url) || thread.media_list.some(isFilm);

/** Stands for the words of a post that has none. */
export function mediaWords(thread: Thread): string {
  const { length } = picturesOf(thread);
  return length === 0 && hasFilm(thread) ? '[视频]' : `[${length}图]`;
}

/** With it the video's playlist is found; older posts have none. */
export const filmHash = (thread: Thread): string | undefined => thread.media_list.find(isFilm)?.name;

/** The cover of a post's video; empty when it has none. */
export function filmCover(thread: Thread): string {
  const image = thread.media_list.find(isFilm)?.image;
  return image ? `${image}_2${protectedPicture}` : (thread.video_cover ?? '');
}

/** In a size of its own for a single picture, for one in a grid, and for the whole screen. */
type Ending = `_2${typeof protectedPicture}` | `_3${typeof protectedPicture}` | '.dat';

/** A name stands for a picture of the service; whatever has a path or an address of its own keeps it. */
export const picturePath = ({ name }: ThreadMedia, ending: Ending): string =>
  name.includes('/') ? name : `data/images/${name}${ending}`;

/** Pictures in full size are for members of the highest level. */
const canViewCommunityOriginalImage = (): boolean => (BlocObj.user.currentUser?.vip_level ?? 0) >= 4;

/** Opens the pictures over the page, or says which membership that takes. */
export function openThreadPictures(pictures: readonly ThreadMedia[], index: number): void {
  if (!canViewCommunityOriginalImage()) {
    void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), { text: '请购买SVIP卡', yes: '去开通' });
    return;
  }
  const known = pictures.length === 1 ? '_2.f1d' : '_3.f1d';
  const items = pictures.map((picture) => ({ path: picturePath(picture, '.dat'), small: picturePath(picture, known) }));
  showImageView(items, { index, isHiddenClose: true });
}
