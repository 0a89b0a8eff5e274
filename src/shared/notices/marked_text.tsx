import type { ReactNode } from 'react';
import styles from './marked_text.module.css';

interface TextSpan {
  text: string;
  isHighlighted: boolean;
}

/** Stands between two notices. */
const gap = '\u00a0'.repeat(4);

/** Splits a notice at its `<r>…</r>`; a mark that is not closed is left out and its text stays plain. */
export function parseMarkedText(text: string): TextSpan[] {
  const spans: TextSpan[] = [];
  const add = (part: string, isHighlighted = false) => {
    if (part !== '') spans.push({ text: part, isHighlighted });
  };
  let rest = text;
  while (rest.includes('<r>')) {
    const start = rest.indexOf('<r>');
    add(rest.slice(0, start));
    rest = rest.slice(start + 3);
    const end = rest.indexOf('</r>');
    if (end < 0) break;
    add(rest.slice(0, end), true);
    rest = rest.slice(end + 4);
  }
  if (rest !== '' || spans.length > 0) add(rest + gap);
  return spans;
}

/** Texts of the service, one after the other on one line. */
export const MarkedTexts = ({ texts }: { texts: readonly string[] }): ReactNode =>
  texts.flatMap(parseMarkedText).map(({ text, isHighlighted }, place) =>
    isHighlighted ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the spans never change their order.
      <b key={place} className={styles.marked}>
        {text}
      </b>
    ) : (
      text
    ),
  );
