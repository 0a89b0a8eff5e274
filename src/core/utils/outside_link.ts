/** Applications that take a payment over from a web page. */
const paymentSchemes = new Set(['alipay:', 'alipays:', 'weixin:', 'wxp:', 'upwrp:']);

/** `web` opens in the client or in a browser, `payment` only in the application that it names. */
interface OutsideLink {
  kind: 'web' | 'payment';
  url: string;
}

/** Reads a link that came from outside; undefined for whatever may not be opened. */
export function parseOutsideLink(text: string): OutsideLink | undefined {
  const given = text.trim();
  if (!URL.canParse(given)) return undefined;
  const { protocol, href } = new URL(given);
  if (protocol === 'http:' || protocol === 'https:') return { kind: 'web', url: href };
  return paymentSchemes.has(protocol) ? { kind: 'payment', url: given } : undefined;
}
