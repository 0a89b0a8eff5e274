/*
 * Fetches a login signature for the account, joins it with the guid from the session into the text
 * of a QR code, and hands that code out as a picture or the bare guid as copied text. The
 * signature sits in the state and the text is built anew on each read, so it follows both sources.
 * A page calls load first; save waits for that request, while copy needs no signature at all.
 */
import { SessionStore } from '@/core/globals/session_store';
import { Errand } from '@/core/router/errand';
import { UserAPI } from '@/core/services/api/api_user';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { Store } from '@/core/state/notifier';
import { anyText } from '@/domain/parse';
import { drawQr, pngOf } from '@/kit/qr/qr_code';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { IdentityCardQrPayload } from './identity_card_qr_payload';

interface CardState {
  loading: boolean;
  saving: boolean;
  /** Held here only: whoever has it can sign in. */
  signature: string;
  failure: string;
}

const noCode = '身份卡二维码未生成，请稍后重试';
const pictureSide = 512;

export class UserGuidController extends Store<CardState> {
  private fetched?: Promise<void>;

  constructor() {
    super({ loading: true, saving: false, signature: '', failure: '' });
  }

  /** What the code says; empty while there is none. */
  get text(): string {
    const { user_guid } = SessionStore.localData;
    const { signature } = this.state;
    return user_guid && signature ? new IdentityCardQrPayload(user_guid, signature).encode() : '';
  }

  load = (): Promise<void> => {
    this.fetched = this.fetch();
    return this.fetched;
  };

  private async fetch(): Promise<void> {
    this.set({ loading: true, failure: '' });
    const { code, data, error } = await UserAPI.identityCard();
    // A blank signature counts as none, even under code 1, so the failure text is set whenever no
    // code can be drawn.
    const signature = code === 1 ? anyText(data?.qr_login_signature).trim() : '';
    const failure = signature === '' ? (error ?? '身份卡二维码获取失败，请稍后重试') : '';
    this.set({ loading: false, signature, failure });
  }

  save = async (): Promise<void> => {
    this.set({ saving: true });
    // The code may still be on its way.
    const text = await new Errand().ask(async () => {
      // Before any load this is undefined and the wait ends at once, with whatever text there is.
      await this.fetched;
      return this.text;
    });
    // No picture is drawn for an empty or undefined text, and a throw while drawing or saving
    // becomes a plain false.
    const isSaved = !!text && (await this.saved(text).catch(() => false));
    this.set({ saving: false });
    // Undefined means the errand brought no text at all, so it ends silently; an empty string
    // means there was no code to save.
    if (text === undefined) return;
    if (text === '') ToastService.show(noCode, { type: 'warning' });
    else if (isSaved) ToastService.success('身份卡已保存到相册');
    else ToastService.error('保存失败，请重试');
  };

  private async saved(text: string): Promise<boolean> {
    const canvas = new OffscreenCanvas(pictureSide, pictureSide);
    drawQr(canvas.getContext('2d')!, text, 0, 0, pictureSide);
    return phone.saveToGallery(await pngOf(canvas), 'image/png');
  }

  copy = async (): Promise<void> => {
    if (await copyPlainText(SessionStore.localData.user_guid)) ToastService.success('身份码已复制');
    else ToastService.show(noCode, { type: 'warning' });
  };
}
