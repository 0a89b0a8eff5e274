import { type CDPSession, expect, type Locator, type Page } from '@playwright/test';

type Point = [x: number, y: number];
type TouchType = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel';

/** Milliseconds. */
const frame = 1000 / 60;

/** Lists glide on after a turn of the wheel, and another one would only change where to. */
async function standsStill([x, y]: Point): Promise<void> {
  const around: Element[] = [];
  for (let one = document.elementFromPoint(x, y); one; one = one.parentElement) around.push(one);
  const scrolled = () => around.reduce((sum, { scrollTop }) => sum + scrollTop, 0);
  for (let [last, frames] = [scrolled(), 0]; frames < 5; frames++) {
    await new Promise(requestAnimationFrame);
    const now = scrolled();
    if (now !== last) frames = -1;
    last = now;
  }
}

/** Fingers on the glass, moving at the speed of fingers. */
export class Finger {
  constructor(
    private readonly session: CDPSession,
    private readonly page: Page,
  ) {}

  /** One finger from here to there. */
  drag(from: Point, to: Point, steps = 14, beforeUp?: () => Promise<void>): Promise<void> {
    return this.move([from], [to], steps, beforeUp);
  }

  /** The same, but something else takes it away before it leaves the glass, such as a call that comes in. */
  lose(from: Point, to: Point): Promise<void> {
    return this.move([from], [to], 14, undefined, 'touchCancel');
  }

  /** Sent at once: a finger waits for no answer. */
  async touch(at: Point): Promise<void> {
    await Promise.all([this.send('touchStart', [at], Date.now()), this.send('touchEnd', [], Date.now())]);
  }

  /** Two touches at one place, so many milliseconds apart. */
  async touchTwice(at: Point, apart: number): Promise<void> {
    const first = this.touch(at);
    await new Promise((resolve) => setTimeout(resolve, apart));
    await Promise.all([first, this.touch(at)]);
  }

  /** Taps twice, as people do where once is enough. */
  async tapTwice(target: Locator, apart = 100): Promise<void> {
    await this.touchTwice(await this.middleOf(target), apart);
  }

  /** Rests on it until this is seen. */
  async hold(target: Locator, shown: Locator): Promise<void> {
    const middle = await this.middleOf(target);
    await this.drag(middle, middle, 1, () => expect(shown).toBeVisible());
  }

  /** Where it can be touched, once it stands there. */
  async middleOf(target: Locator): Promise<Point> {
    await this.rest();
    await target.tap({ trial: true });
    const { x, y, width, height } = (await target.boundingBox())!;
    return [x + width / 2, y + height / 2];
  }

  /** Resolves when the screen stands: until then a touch would not be meant for what it meets. */
  async rest(): Promise<void> {
    await expect(this.page.getByTestId('glass').filter({ visible: true })).toHaveCount(0);
  }

  /** Turns the wheel of a mouse that stands there, and waits until what it moves has come to rest. */
  async wheel(by: number, at: Point = [200, 500]): Promise<void> {
    await this.rest();
    await this.page.mouse.move(...at);
    await this.page.mouse.wheel(0, by);
    await this.page.evaluate(standsStill, at);
  }

  /** Scrolls on until this is seen. */
  async scrollTo(mark: Locator, by = 3000): Promise<void> {
    await expect(async () => {
      await this.wheel(by);
      await expect(mark).toBeInViewport({ timeout: 300 });
    }).toPass();
  }

  async move(
    from: Point[],
    to: Point[],
    steps = 14,
    beforeUp?: () => Promise<void>,
    end: 'touchEnd' | 'touchCancel' = 'touchEnd',
  ): Promise<void> {
    await this.rest();
    // The glass says when it was touched, however late a busy page hears of it.
    let time = Date.now();
    const touch = (type: TouchType, points: Point[]) => this.send(type, points, time);
    await touch('touchStart', from);
    for (let step = 1; step <= steps; step++) {
      const part = step / steps;
      await this.page.evaluate(() => new Promise(requestAnimationFrame));
      time += frame;
      await touch(
        'touchMove',
        from.map(([x, y], at) => [x + (to[at]![0] - x) * part, y + (to[at]![1] - y) * part]),
      );
    }
    if (beforeUp) {
      await beforeUp();
      // It has rested, so nothing rolls on.
      time = Math.max(time + 100, Date.now());
    }
    await touch(end, []);
  }

  private async send(type: TouchType, points: Point[], time: number): Promise<void> {
    await this.session.send('Input.dispatchTouchEvent', {
      type,
      timestamp: time / 1000,
      touchPoints: points.map(([x, y], id) => ({ x, y, id })),
    });
  }
}
