/*
 * Holds the speed limits and reports how the benchmarks did against them. As tests end, their
 * results are kept by title; at the end each row looks up its result, reads the `subject` and
 * `baseline` annotations and becomes a line of a Markdown table. The verdict is text in that
 * table: nothing here makes the run fail.
 */
import type { Reporter, TestCase, TestResult } from '@playwright/test/reporter';

interface Row {
  /**
   * Has to equal the benchmark's title to the letter, since the result is found by it.
   */
  what: string;
  baseline: string;
  /** The subject's time as a multiple of the baseline's, or kilobytes where there is no baseline. */
  atMost: number;
  unit: '×' | 'KB';
}

const times = (what: string, baseline: string, atMost: number): Row => ({ what, baseline, atMost, unit: '×' });

/** What this client promises of its speed. A benchmark fills the row that has its name. */
export const rows: Row[] = [
  times('opening a video to its first frame', 'a bare page with hls.js and the same playlist', 0.6),
  times('the next short video, from the lifted finger to the moving picture', 'the same baseline', 0.5),
  times('the same video with 300 ms round trips to the service', 'the same baseline', 0.5),
  times('the next episode of a drama, from the lifted finger to the moving picture', 'the same baseline', 0.5),
  times('the same episode with 300 ms round trips to the service', 'the same baseline', 0.5),
  times('the first short video of a new phone at 250 kbit/s', 'the same cover and film on a bare page', 1.5),
  times('a downloaded film to its first frame, without a network', 'the same baseline', 0.6),
  times('downloading a film', 'the same segments, fetched one by one and written', 1.3),
  times('uploading 100 MB', 'a bare script that hashes the file and posts the same pieces', 1.3),
  times('a protected picture, from request to decoded', 'the same picture unprotected', 1.3),
  times('decrypting 64 pictures of 200 KB', "the platform's cipher on as many threads", 1),
  times('an API call through the request layer', 'a bare POST of the same size', 2),
  times('page load to the home shell', 'a bare React page that draws one list', 2.5),
  times('measuring, for each frame that is drawn', 'the time that a frame has', 0.01),
  { what: 'script loaded before the home shell shows', baseline: '', atMost: 170, unit: 'KB' },
];

/**
 * A missing annotation stays `undefined` and does not become `NaN`, so `line` can tell a missing
 * baseline from a number.
 */
const measured = ({ annotations }: TestResult, type: string) => {
  const found = annotations.find((one) => one.type === type)?.description;
  return found === undefined ? undefined : Number(found);
};

/** Prints the table; a row that nothing measured yet says so with a dash. */
export default class Table implements Reporter {
  private readonly results = new Map<string, TestResult>();

  onTestEnd(test: TestCase, result: TestResult): void {
    // A later result with the same title, such as a retry, replaces the earlier one.
    this.results.set(test.title, result);
    for (const { message } of result.errors) console.error(`${test.title}: ${message}`);
    // Without this, a renamed benchmark would drop out of the table unnoticed.
    if (!rows.some(({ what }) => what === test.title)) console.error(`No row is called "${test.title}"`);
  }

  onEnd(): void {
    const lines = rows.map((row) => this.line(row));
    const head = ['what', 'baseline', 'ms', 'here, ms', 'result', 'at most', ''];
    // A column is as wide as its longest cell, heading included, so the bars stand in line.
    const widths = head.map((name, column) => Math.max(name.length, ...lines.map((line) => line[column]!.length)));
    for (const line of [head, widths.map((width) => '-'.repeat(width)), ...lines])
      console.log(`| ${line.map((text, column) => text.padEnd(widths[column]!)).join(' | ')} |`);
  }

  private line({ what, baseline, atMost, unit }: Row): string[] {
    const result = this.results.get(what);
    const subject = result && measured(result, 'subject');
    const bare = result && measured(result, 'baseline');
    const limit = `${atMost} ${unit}`;
    // Without a subject there is nothing to judge: the row says `failed` if the test did end, and
    // has an empty verdict if it never ran.
    if (!result || subject === undefined) return [what, baseline, '—', '—', '—', limit, result ? 'failed' : ''];
    // 130 ms against a baseline of 100 ms give 1.3; a weight has no baseline and stands as it is.
    const value = bare === undefined ? subject : subject / bare;
    const shown = value.toFixed(unit === 'KB' ? 0 : 2);
    const milliseconds = (time: number | undefined) => (time === undefined || unit === 'KB' ? '' : time.toFixed(1));
    // Judged before rounding: with a limit of 1.3, a value of 1.304 is shown as 1.30 and is still
    // too slow.
    const verdict = value <= atMost ? 'ok' : 'too slow';
    return [what, baseline, milliseconds(bare), milliseconds(subject), `${shown} ${unit}`, limit, verdict];
  }
}
