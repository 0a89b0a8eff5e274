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
    if (this.still) return;
    this.still = stillOf(this.film);
    if (this.still) this.film.after(this.still);
  }
}

/** The film as it is now; drawn into the still of before, if there is one. */
export function stillOf(film: HTMLVideoElement, still?: HTMLCanvasElement): HTMLCanvasElement | undefined {
  if (film.readyState < film.HAVE_CURRENT_DATA) return still;
  const drawn = still ?? document.createElement('canvas');
  const scale = Math.min(1, widest / film.videoWidth);
  drawn.width = film.videoWidth * scale;
  drawn.height = film.videoHeight * scale;
  drawn.getContext('2d')!.drawImage(film, 0, 0, drawn.width, drawn.height);
  return drawn;
}
