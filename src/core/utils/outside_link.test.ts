/*
 * Runs sample texts through the parser and checks only the kind it reports, where undefined stands
 * for a refused link.
 */
import { expect, it } from 'vitest';
import { parseOutsideLink } from './outside_link';

// The padded address passes because the text is trimmed, the upper-case one because URL parsing
// lower-cases the scheme.
it.each([
  [' https://a.example/x?y=1 ', 'web'],
  ['HTTP://a.example', 'web'],
  ['alipays://platformapi/startapp', 'payment'],
  ['weixin://wap/pay?prepayid=1', 'payment'],
  ['javascript:alert(1)', undefined],
  ['JaVaScRiPt:alert(1)', undefined],
  ['data:text/html,<script>alert(1)</script>', undefined],
  ['file:///etc/passwd', undefined],
  ['intent://x#Intent;scheme=https;end', undefined],
  ['/my/vip', undefined],
  ['', undefined],
])('%j is %s', (text, kind) => {
  expect(parseOutsideLink(text)?.kind).toBe(kind);
});
