/** Milliseconds for which the engine surely keeps the picture of a film that is out of sight. */
const kept = 300;
/** Milliseconds until it has drawn one again. */
const drawn = 80;
/** In pixels: it is seen for a few frames only. */
const widest = 480;

/**
 * A film that comes back into sight after a while is black for a frame: the engine has let go of its picture. A still
 * stands before it until then.
 */
export class LastPicture {
  private still: HTMLCanvasElement | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly film: HTMLVideoElement) {}

  leave(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.take(), kept);
  }

  comeBack(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.drop(), drawn);
  }

  drop(): void {
    clearTimeout(this.timer);
    this.still?.remove();
    this.still = undefined;
  }

  private take(): void {
    const { film } = this;
    if (this.still || film.readyState < film.HAVE_CURRENT_DATA) return;
    const still = document.createElement('canvas');
    const scale = Math.min(1, widest / film.videoWidth);
    still.width = film.videoWidth * scale;
    still.height = film.videoHeight * scale;
    still.getContext('2d')!.drawImage(film, 0, 0, still.width, still.height);
    film.after(still);
    this.still = still;
  }
}
