/** A hurried finger is slower; a script is not. */
const pause = 1000;
const mostInARow = 2;

/**
 * What a page may do to the person in front of it, together with the windows that it opens. Some games open a window
 * by themselves, and some cashiers a payment application: each is granted once, and then only after a touch.
 */
export class Restraint {
  private readonly last = new Map<'window' | 'outside', number>();
  private questions = 0;
  private answered = Number.NEGATIVE_INFINITY;

  allows(step: 'window' | 'outside'): boolean {
    const last = this.last.get(step);
    // True for some seconds after a touch, also one inside of an embedded page; no script can bring it about.
    const isTouched = navigator.userActivation?.isActive ?? true;
    const now = performance.now();
    if (last !== undefined && (!isTouched || now - last < pause)) return false;
    this.last.set(step, now);
    return true;
  }

  /** Asks a question of the page's script, unless it follows on too many others: then `mayGoOn` decides. */
  async ask<T>(question: () => Promise<T>, mayGoOn: () => Promise<boolean>): Promise<T> {
    this.questions = performance.now() - this.answered < pause ? this.questions + 1 : 1;
    if (this.questions > mostInARow) {
      // Nobody waits for the answer of a page that was left.
      if (!(await mayGoOn())) return new Promise(() => {});
      this.questions = 1;
    }
    try {
      return await question();
    } finally {
      this.answered = performance.now();
    }
  }
}
