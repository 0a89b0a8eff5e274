/*
 * Checks how parseMarkedText splits a notice, writing each span as its text, with a star before
 * those that are highlighted.
 */
import { expect, test } from 'vitest';
import { parseMarkedText } from './marked_text';

const gap = '\u00a0'.repeat(4);

test.each([
  ['', []],
  ['平常', [`平常${gap}`]],
  ['新游戏<r>棋局</r>上线', ['新游戏', '*棋局', `上线${gap}`]],
  ['<r>棋局</r>', ['*棋局', gap]],
  ['新游戏<r>棋局', ['新游戏', `棋局${gap}`]],
  ['<r></r>', []],
])('"%s"', (text, spans) => {
  expect(parseMarkedText(text).map((span) => (span.isHighlighted ? '*' : '') + span.text)).toEqual(spans);
});
