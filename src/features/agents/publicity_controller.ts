/*
 * Holds the state behind the promotion page and does its work: it fetches the link and the count
 * of people, copies the link, and draws it as a code on a poster for the gallery. The two fetches
 * run side by side and each writes its own field, so one can fail while the other is shown.
 * Copying and saving read the link from the state, so both need a load that has brought one.
 */
import { ServerConfig } from '@/core/globals/server_config';
import { IncomeAPI } from '@/core/services/api/api_income';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { anyText, looseInt } from '@/domain/parse';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { whyNot } from '@/kit/paged/answer_page';
import { drawQr, pngOf } from '@/kit/qr/qr_code';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';

interface PublicityState {
  /** Leads friends here, and tells who sent them. */
  link: string;
  /** Undefined while nobody knows. */
  people: number | undefined;
  loading: boolean;
}

const poster = { width: 800, height: 1200, cover: '/images/publicity/sharecover.webp' };
/** Left free by the poster's picture. */
const codePlace = { left: 180, top: 580, side: 440 };

export class PublicityController extends Store<PublicityState> {
  constructor() {
    super({ link: '', people: undefined, loading: false });
  }

  /** One load at a time. */
  load = async (): Promise<void> => {
    // The flag that shows the spinner is also the lock: a second call returns at once and does not
    // wait for the first.
    if (!BlocObj.user.isLogin || this.state.loading) return;
    this.set({ loading: true });
    await Promise.all([this.loadPeople(), this.loadLink()]);
    this.set({ loading: false });
  };

  private async loadPeople(): Promise<void> {
    const { code, data, error } = await IncomeAPI.getIncomeOrderList(0, [1]);
    // A good answer without a usable count gives 0, so undefined keeps its meaning of no good
    // answer yet.
    if (code === 1) this.set({ people: looseInt(data?.user_count) ?? 0 });
    else ToastService.error(whyNot('推广明细加载失败', error));
  }

  private async loadLink(): Promise<void> {
    const { code, data, error } = await IncomeAPI.getAdUrl();
    if (code === 1) this.set({ link: anyText(data?.url) });
    else ToastService.error(whyNot('推广地址加载失败', error));
  }

  readonly isSignedIn = (): boolean => UserSessionService.checkLogin();

  copy = async (): Promise<void> => {
    if (!this.isSignedIn()) return;
    const { link } = this.state;
    // An empty link and a refused clipboard end in the same error toast.
    if (link !== '' && (await copyPlainText(`精彩大片，免费观看 ${link}`)))
      ToastService.show('链接已复制，快去粘贴吧~', { type: 'success', length: 'long' });
    else ToastService.error('复制失败，请手动长按或检查浏览器剪贴板权限');
  };

  save = async (): Promise<void> => {
    if (!this.isSignedIn() || this.state.link === '') return;
    if ((await phone.permission('storage')) !== 'granted') {
      KxDialog.alert(
        `请在弹出的存储空间权限申请中点击“允许”或在“设置-应用-${ServerConfig.appName}-权限”中开启存储空间权限，否则无法保存图片`,
      );
      return;
    }
    // Whatever throws while drawing or saving counts as false, so the person gets the toast for
    // failure.
    if (await this.savePoster().catch(() => false)) ToastService.success('推广二维码成功保存到相册');
    else ToastService.error('保存失败，请重试');
  };

  private async savePoster(): Promise<boolean> {
    const canvas = new OffscreenCanvas(poster.width, poster.height);
    const pen = canvas.getContext('2d')!;
    const cover = await fetch(poster.cover);
    // fetch also resolves for statuses such as 404, whose body is no picture to decode.
    if (!cover.ok) return false;
    // The cover goes first, because what is drawn later lies on top; the other way round it would
    // hide the code.
    pen.drawImage(await createImageBitmap(await cover.blob()), 0, 0);
    drawQr(pen, this.state.link, codePlace.left, codePlace.top, codePlace.side);
    return phone.saveToGallery(await pngOf(canvas), 'image/png');
  }
}
