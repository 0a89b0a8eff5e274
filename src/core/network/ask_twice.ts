import { timeoutPolicies } from './timeout_profile';

/**
 * Asks again, once, what failed or stays silent, and gives the first good answer, else the last one: a start must not
 * end for a moment's trouble. For questions that change nothing.
 */
export function askTwice<T>(ask: () => Promise<T>, isGood: (answer: T) => boolean): Promise<T> {
  const limit = timeoutPolicies.core.timeouts.total!;
  return new Promise((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout>;
    let open = 0;
    let isLast = false;
    const failed = (end: () => void) => {
      open -= 1;
      clearTimeout(timer);
      if (isLast) open === 0 && end();
      else timer = setTimeout(askAgain, limit / 30);
    };
    const begin = () => {
      open += 1;
      ask().then(
        (answer) => {
          if (!isGood(answer)) return failed(() => resolve(answer));
          clearTimeout(timer);
          resolve(answer);
        },
        (error: unknown) => failed(() => reject(error)),
      );
    };
    const askAgain = () => {
      isLast = true;
      begin();
    };
    timer = setTimeout(askAgain, limit / 3);
    begin();
  });
}
