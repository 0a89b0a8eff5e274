/*
 * Finds the main-thread time that the page's measuring costs for a drawn frame. One run of
 * animation frames sends an event that should wake nothing, a second sends `scroll`, and their
 * difference is the subject. The baseline is a frame's fixed length at 60 Hz, about 16.7 ms.
 */
import { expect } from '../../tests/support/client';
import { bench } from './bench';

const frames = 300;

bench('measuring, for each frame that is drawn', async ({ client, page, compare }) => {
  await client.open(page);
  await expect(page.getByTestId('home')).toBeVisible();
  const devtools = await page.context().newCDPSession(page);
  // With thread ticks the counter holds processor time, so waiting between frames does not count.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const worked = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    // The metric is in seconds, hence the factor.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };

  /** Milliseconds for each frame while something is drawn; only a sign of movement wakes the measuring. */
  const draw = async (sign: string) => {
    const before = await worked();
    await page.evaluate(
      ([sign, frames]) =>
        new Promise<void>((resolve) => {
          let count = 0;
          const next = () => {
            if (++count === frames) return resolve();
            requestAnimationFrame(next);
            document.dispatchEvent(new Event(sign));
          };
          next();
        }),
      [sign, frames] as const,
    );
    return ((await worked()) - before) / frames;
  };
  await compare({
    baseline: async () => 1000 / 60,
    subject: async () => {
      const without = await draw('nothing');
      return (await draw('scroll')) - without;
    },
  });
});
