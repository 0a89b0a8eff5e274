import { PictureLoader, type PictureView } from '@/core/foundation/picture_loader';
import { PlatformFailure } from '@/platform/contract/failure';
import type { PictureSource } from '@/platform/contract/pictures';
import { isNearScreen, watchNearness } from './near_screen';

interface Parts {
  /** Has the picture's size from the start; carries `data-shown` once the picture is there. */
  box: HTMLElement;
  img: HTMLImageElement;
  /** Loads at once, also where nobody can tell that the picture will soon be on the screen. */
  eager?: boolean;
  onShown?: (picture: HTMLImageElement) => void;
  onFailed: (failed: boolean) => void;
}

/**
 * Loads a picture when it comes near the screen and lets go of it when the phone runs out of memory. It writes to
 * its elements itself: a list is not drawn again for each picture that arrives.
 */
export class LazyPicture implements PictureView {
  private loading: AbortController | undefined;
  private stopWatching: (() => void) | undefined;
  private failed: boolean;
  private askedAgain = false;
  private readonly leave: () => void;

  constructor(
    private readonly source: PictureSource,
    private readonly parts: Parts,
  ) {
    const { img } = parts;
    this.failed = PictureLoader.isMissing(source);
    img.addEventListener('load', this.shown);
    img.addEventListener('error', this.broken);
    if (!img.hasAttribute('src') && parts.eager) void this.load();
    else if (!img.hasAttribute('src')) this.watch();
    else if (img.complete && img.naturalWidth > 0) this.show('at_once');
    this.leave = PictureLoader.join(this);
  }

  end(): void {
    this.leave();
    this.stopWatching?.();
    this.loading?.abort();
    this.parts.img.removeEventListener('load', this.shown);
    this.parts.img.removeEventListener('error', this.broken);
  }

  release(): void {
    const { box, img } = this.parts;
    if (!img.hasAttribute('src') || isNearScreen(box)) return;
    img.removeAttribute('src');
    delete box.dataset.shown;
    this.watch();
  }

  retry(): boolean {
    if (!this.failed || PictureLoader.isMissing(this.source) || !isNearScreen(this.parts.box)) return false;
    void this.load();
    return true;
  }

  private watch(): void {
    this.stopWatching = watchNearness(this.parts.box, (near) => {
      if (near) void this.load();
      else this.loading?.abort();
    });
  }

  private async load(fresh = false): Promise<void> {
    if (this.loading && !this.loading.signal.aborted) return;
    const loading = new AbortController();
    this.loading = loading;
    try {
      if (fresh) await PictureLoader.drop(this.source.cache, this.source.address);
      await PictureLoader.showIn(this.parts.img, this.source, loading.signal);
      if (loading.signal.aborted) return;
      this.stopWatching?.();
      const wasFailed = this.failed;
      this.tell(false);
      if (wasFailed) PictureLoader.retryFailed();
    } catch (error) {
      if (loading.signal.aborted) return;
      this.tell(true);
      if ((PlatformFailure.of(error).status ?? 500) >= 500) PictureLoader.retryLater();
      // What the service does not have will not come by itself.
      else PictureLoader.setMissing(this.source);
    } finally {
      if (this.loading === loading) this.loading = undefined;
    }
  }

  private readonly shown = () => {
    if (!this.parts.box.dataset.shown) this.show('faded');
  };

  /** What was kept is damaged or gone: it is fetched anew, once. */
  private readonly broken = () => {
    if (this.loading) return;
    this.parts.img.removeAttribute('src');
    if (this.askedAgain) return this.tell(true);
    this.askedAgain = true;
    void this.load(true);
  };

  private show(how: 'at_once' | 'faded'): void {
    this.parts.box.dataset.shown = how;
    this.parts.onShown?.(this.parts.img);
  }

  private tell(failed: boolean): void {
    if (failed === this.failed) return;
    this.failed = failed;
    this.parts.onFailed(failed);
  }
}
