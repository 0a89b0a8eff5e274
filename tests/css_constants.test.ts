/*
 * Runs single declarations through the build's CSS step: what is the same everywhere becomes a
 * constant, and what a theme, a view or a list may change stays a variable.
 */
import { expect, test } from 'vitest';
import { cssConstants } from '../tools/css_constants.mjs';

const { transform } = cssConstants();
/**
 * White space is folded, so line breaks in the output don't matter.
 */
const written = (css: string) =>
  transform(css, new URL('../src/kit/x.module.css', import.meta.url).pathname)?.code.replaceAll(/\s+/g, ' ');

// One dp is 0.01rem, so 12 make 0.12rem.
test.each([
  ['a length', 'gap: calc(12 * var(--dp));', 'gap: 0.12rem;'],
  ['a token', 'padding: 0 var(--space-16) calc(var(--space-8) + 1px);', 'padding: 0 0.16rem calc(0.08rem + 1px);'],
  ['what a theme changes', 'color: var(--text);', 'color: var(--text);'],
  ['what a view changes', 'font-size: calc(11px / var(--count));', 'font-size: calc(11px / var(--count));'],
  ['what some lists change', 'border-radius: var(--radius-card);', 'border-radius: var(--radius-card);'],
  [
    'a font',
    'font: var(--type-note);',
    'font-style: normal; font-variant: normal; font-weight: 400; font-size: 12px; line-height: 18px;',
  ],
])('the build writes %s as a constant where it is one', (_, css, result) => {
  expect(written(css)).toBe(result);
});
