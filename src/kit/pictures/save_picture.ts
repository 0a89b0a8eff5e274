import { CryptImageCacheManager } from '@/core/foundation/picture_loader';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { ToastService } from '../toast/toast_service';

/** What the first bytes of a picture say of its kind. */
function typeOf([first, second]: Uint8Array): string {
  if (first === 0x89) return 'image/png';
  return first === 0x52 && second === 0x49 ? 'image/webp' : 'image/jpeg';
}

/** Puts a picture of the service or of the client's files into the phone's gallery. */
export async function savePicture(path: string): Promise<void> {
  if ((await phone.permission('storage')) !== 'granted') return ToastService.error('没有相册权限，无法保存');
  try {
    const bytes = await host.files.read(await CryptImageCacheManager.getSingleFile(path));
    if (!(await phone.saveToGallery(bytes, typeOf(bytes)))) throw new Error('not kept');
    ToastService.success('已保存到相册');
  } catch {
    ToastService.error('保存失败，请稍后重试');
  }
}
