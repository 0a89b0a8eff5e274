import { withReason } from '@/core/errors/reason_of';
import { Application } from '@/core/foundation/event_bus';
import { UpdateAvatarEvent } from '@/core/foundation/events';
import { AvatarService } from '@/core/services/avatar_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { appLog } from '@/core/utils/log_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { User } from '@/domain/models/user';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { ToastService } from '@/kit/toast/toast_service';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { AvatarImageException, AvatarImageProcessor, type PictureArea } from '@/shared/people/avatar_image_processor';
import { ProfilePrivilegeHelper as Helper } from '@/shared/people/profile_privilege_helper';

/** Stays while the service looks at it, also through a restart. */
const drafts = '/documents/avatar';

/** False, and the person is told what it takes, unless they may change name and avatar. */
export function mayChange(): boolean {
  const may = Helper.isHighestLevelMember(BlocObj.user.currentUser);
  if (!may) void Helper.showPrivilegeDialog();
  return may;
}

/** The same for a new avatar, of which only one at a time is looked at. */
function maySendAvatar(): boolean {
  if (!mayChange()) return false;
  const isWaiting = BlocObj.user.currentUser?.avatar_audit_status === 'pending';
  if (isWaiting) ToastService.show('已有资料审核中，暂不能上传');
  return !isWaiting;
}

/** A picture of the phone that may become an avatar; undefined when the person picked none. */
export async function pickAvatar(source: 'gallery' | 'camera'): Promise<string | undefined> {
  const [file] = await PickedFiles.pictures({ source }, { failure: '图片选择失败' });
  return file?.path;
}

/** Checks, crops and sends a picture. `crop` asks the person for the square. */
export async function sendPicture(
  path: string,
  crop: (path: string) => Promise<PictureArea | undefined>,
): Promise<void> {
  // Before the picture that is being looked at makes room for this one.
  if (!maySendAvatar()) return;
  try {
    await AvatarImageProcessor.validateOriginal(path);
    const area = await crop(path);
    if (!area) return;
    const jpeg = await AvatarImageProcessor.prepareCropped(path, area);
    const file = `${drafts}/${phone.now()}.jpg`;
    await host.files.remove(drafts);
    await host.files.write(file, jpeg);
    appLog(`头像处理完毕: 512x512, ${Math.floor(jpeg.length / 1024)}KB`);
    await uploadAvatar({ file });
  } catch (error) {
    if (!(error instanceof AvatarImageException)) appLog(`图片选择错误: ${error}`);
    ToastService.error(error instanceof AvatarImageException ? error.message : '图片选择失败，请换一张图片');
  }
}

/** Sends a picture of the phone, or the number of a built-in one. */
export async function uploadAvatar(chosen: { file: string } | { index: number }): Promise<void> {
  if (!maySendAvatar()) return;
  const file = 'file' in chosen ? chosen.file : undefined;
  try {
    const said = await runWithLoading('头像上传中...', async () => {
      const answer = await ('file' in chosen
        ? AvatarService.updateAvatar(chosen.file)
        : AvatarService.uploadSystemAvatar(chosen.index));
      if (answer.code !== 1) throw new AvatarImageException(answer.error || '');
      if ('index' in chosen && !hasReview(answer)) {
        await showBuiltIn(chosen.index);
        return '头像设置成功';
      }
      await markPending(file, answer);
      return '头像已提交审核';
    });
    ToastService.success(said);
  } catch (error) {
    const reason = error instanceof AvatarImageException ? error.message : '';
    ToastService.error(withReason('上传失败', reason));
  }
}

const reviewKeys = ['profile_review', 'profile_review_status'];
const hasReview = (answer: ApiAnswer): boolean =>
  [Helper.responseUserMap(answer), answer].some((map) => map && reviewKeys.some((key) => key in map));

/** It took effect at once. */
async function showBuiltIn(index: number): Promise<void> {
  const user = BlocObj.user.currentUser;
  if (!user) return;
  const next = await Helper.clearPendingAvatar(user);
  await Helper.saveSelectedSystemAvatar(user.id, index);
  BlocObj.user.add(new UpdateUser({ ...next, approved_avatar: '' }));
  await AvatarService.renew(user.id);
}

async function markPending(file: string | undefined, answer: ApiAnswer): Promise<void> {
  const user = BlocObj.user.currentUser;
  if (!user) return;
  await Helper.clearSelectedSystemAvatar(user.id);
  const { pending_avatar: remote } = User.fromJson({ ...User.toJson(user), ...Helper.responseUserMap(answer) });
  const shown = file ?? remote;
  const next = { ...Helper.markAvatarPending(user, shown), pending_avatar: remote };
  await Helper.savePendingRemoteAvatar(user.id, remote);
  if (shown !== '') await Helper.savePendingAvatar(user.id, shown);
  BlocObj.user.add(new UpdateUser(next));
  Application.eventBus.fire(new UpdateAvatarEvent());
}
