/*
 * Reads identity cards from the camera or from a chosen picture and signs the device in as the
 * account on the card. Camera looks follow one another in a loop, and both sources meet in one
 * handler that takes a single card at a time, asks the person, and then calls the service. The
 * text last seen is remembered so that a card lying still is not handled again and again. A
 * refusal lifts that memory after a while, so holding the card there is enough to try again.
 */
import { reasonOf } from '@/core/errors/reason_of';
import { CryptAvatarCacheManager } from '@/core/foundation/picture_loader';
import { LoginNavigationArgs } from '@/core/router/login_navigation_args';
import { type Entry, navigator } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { readQr } from '@/kit/qr/read_qr';
import { ToastService } from '@/kit/toast/toast_service';
import { fileAddress } from '@/platform/contract/files';
import type { Phone } from '@/platform/contract/phone';
import { phone } from '@/platform/phone';
import { AccountService } from '@/shared/account/account_service';
import { mayLeaveAccount } from '@/shared/account/may_leave_account';
import { openHome } from '@/shared/account/open_home';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { type IdentityCardQrPayload, readCard } from './identity_card_qr_payload';

interface ScanState {
  camera: 'starting' | 'on' | 'failed';
  torch: boolean;
  /** Stands under the frame for a while: elsewhere it would cover the buttons that help. */
  refusal: string;
}

/**
 * Counted from the end of one look to the start of the next, in ms.
 */
const betweenLooks = 250;
const readingTime = 3500;
/**
 * Serves both to recognise the service's own message and to build the one shown.
 */
const spent = '身份卡二维码已失效';

const refusals = {
  invalid: '身份卡失效，请使用手机号登录重新获取身份卡',
  damaged: '身份卡二维码格式无效，请重新扫码',
};

/** Nobody's account changes because a camera passed over a code. */
const agrees = (): Promise<boolean> =>
  KxDialog.ask({ title: '切换账号', text: '使用这张身份卡登录后，本机将切换到卡上的账号。', yes: '登录' });

export class ScanController extends Store<ScanState> {
  private camera: Awaited<ReturnType<Phone['openCamera']>> | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private reading: ReturnType<typeof setTimeout> | undefined;
  /**
   * Shared by camera and album: while one card is being dealt with, the other source is ignored.
   */
  private busy = false;
  /** Was dealt with, and may still lie in front of the camera. */
  private last = '';

  constructor(
    private readonly entry: Entry,
    private readonly args: unknown,
  ) {
    super({ camera: 'starting', torch: false, refusal: '' });
  }

  /**
   * May be called again after a failure, with the same element.
   */
  async start(element: HTMLVideoElement): Promise<void> {
    this.set({ camera: 'starting' });
    try {
      const camera = await phone.openCamera(element);
      // The page can go while the camera is opening. dispose() had no camera to close then, so it
      // is closed here.
      if (this.disposed) return camera.close();
      this.camera = camera;
      this.set({ camera: 'on' });
      this.lookSoon(element);
    } catch {
      this.set({ camera: 'failed' });
    }
  }

  private lookSoon(element: HTMLVideoElement): void {
    if (this.disposed) return;
    // The next look is planned when this one has ended, also if it failed, so looks never overlap.
    // A look that found a card lasts until the dialogs and the sign-in are over.
    this.timer = setTimeout(() => void this.look(element).finally(() => this.lookSoon(element)), betweenLooks);
  }

  private async look(element: HTMLVideoElement): Promise<void> {
    // The width is 0 until the video has its first data, and a canvas of that size has no pixels
    // to read.
    if (this.busy || element.videoWidth === 0) return;
    const canvas = new OffscreenCanvas(element.videoWidth, element.videoHeight);
    const pen = canvas.getContext('2d', { willReadFrequently: true })!;
    pen.drawImage(element, 0, 0);
    // A frame that cannot be read counts as one without a code, and the loop goes on.
    const text = await readQr(pen.getImageData(0, 0, canvas.width, canvas.height)).catch(() => undefined);
    if (text === this.last) return;
    // A frame without a code clears the memory, so a card taken away and shown again is handled
    // anew. One that the person declined stays remembered while it is held there.
    this.last = text ?? '';
    if (text && !this.disposed) await this.handle(text);
  }

  toggleTorch = (): void => {
    const torch = !this.state.torch;
    this.camera?.torch(torch);
    this.set({ torch });
  };

  pick = async (): Promise<void> => {
    const [file] = await PickedFiles.pictures({ maxWidth: 512, maxHeight: 512, quality: 75 });
    // Nothing was picked, which is no error and gets no message.
    if (!file) return;
    try {
      const text = await readQr(await (await fetch(fileAddress(file.path))).blob());
      if (text === undefined) return this.refuse('图片中未识别到二维码');
      await this.handle(text);
    } catch (error) {
      appLog(`[Scan] 识别失败: ${error}`);
      this.refuse('识别失败，请换一张图片');
    }
  };

  /** One card at a time. */
  async handle(scanned: string): Promise<void> {
    // A second card is dropped, not queued.
    if (this.busy) return;
    this.busy = true;
    try {
      const text = scanned.trim();
      const card = readCard(text);
      // Comes first because readCard calls an empty text invalid too, which would hide this
      // clearer reason.
      if (text === '') this.refuse('二维码内容为空');
      else if (typeof card === 'string') this.refuse(refusals[card]);
      else if ((await agrees()) && (await mayLeaveAccount())) await this.signIn(card);
    } finally {
      this.busy = false;
    }
  }

  private refuse(reason: string): void {
    // A newer refusal gets its full time instead of being wiped by the timer of the older one.
    clearTimeout(this.reading);
    // Without a running camera the hint under the frame may not be on the screen, so a toast
    // carries the reason.
    if (this.state.camera !== 'on') ToastService.error(reason);
    else {
      this.set({ refusal: reason });
      this.reading = setTimeout(() => {
        this.set({ refusal: '' });
        // A card that is still held there is read again.
        this.last = '';
      }, readingTime);
    }
  }

  /** The device keeps its account until the service has accepted the card. */
  private async signIn({ guid, signature }: IdentityCardQrPayload): Promise<void> {
    // The task returns the reason as a string, or undefined for success.
    const failure = await runWithLoading('身份卡登录中...', async () => {
      const answer = await UserAPI.getInfo({ newlogin: true, userGuid: guid, qrLoginSignature: signature });
      const { code, error = '' } = answer;
      // Must precede the general check, which would otherwise catch a used-up card as well and
      // never tell the person to scan a new one.
      if (code === -6 || error.includes(spent)) return `${spent}，请重新扫码`;
      // With code -1 and the error "请稍后重试" this gives "登录失败，请稍后重试".
      if (code !== 1) return error ? `登录失败，${error}` : '登录失败';
      try {
        const { id } = await AccountService.enter(answer, '身份卡登录成功', { guid, qrLoginSignature: signature });
        // The account has already been entered, so a picture that cannot be removed from the cache
        // must not turn success into failure.
        await CryptAvatarCacheManager.removeFile(ProfilePrivilegeHelper.avatarUrlForUserId(id)).catch(() => {});
        return undefined;
      } catch (error) {
        return `登录失败，${reasonOf(error, '请稍后重试')}`;
      }
    });
    if (failure) return this.refuse(failure);
    // Returns to the page below if the arguments ask for it and there is one; in all other cases
    // the home page opens.
    if (LoginNavigationArgs.shouldCloseOnSuccess(this.args) && navigator.canPop) this.entry.close();
    else openHome();
  }

  /**
   * Stops the planned look, the refusal timer and the camera. A look still under way finds the
   * store disposed and plans no other.
   */
  override dispose(): void {
    clearTimeout(this.timer);
    clearTimeout(this.reading);
    this.camera?.close();
    super.dispose();
  }
}
