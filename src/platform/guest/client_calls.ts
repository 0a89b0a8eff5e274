import { keysOf, pressKey, textField, watchFields } from './fields';
import type { ClientMessage } from './messages';
import { define, type PageSide } from './page_side';

/** Calls from the page to the client's handlers, scripts of the client that run in the page, and the phone's keys. */
export function joinClient({ say }: PageSide, port: MessagePort): void {
  // Called by another name it runs in the page's scope, not in this one.
  // biome-ignore lint/security/noGlobalEval: running the client's scripts in the page is what a web view does
  const run = window.eval;
  let calls = 0;
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
  define(window, 'lumacast', {
    value: {
      callHandler: (name: string, ...values: unknown[]) =>
        new Promise((resolve, reject) => {
          waiting.set(++calls, { resolve, reject });
          say({ kind: 'call', id: calls, name: String(name), values: JSON.parse(JSON.stringify(values)) });
        }),
    },
  });
  watchFields((field) => say({ kind: 'field', keys: field && keysOf(field) }));
  // By then whoever took the focus has said whether it wants the keyboard.
  window.addEventListener('blur', () => setTimeout(() => document.hasFocus() || say({ kind: 'field' }), 400));
  // The keyboard makes the page lower.
  window.addEventListener('resize', () => textField(document.activeElement)?.scrollIntoView({ block: 'nearest' }));
  port.onmessage = async ({ data }: MessageEvent<ClientMessage>) => {
    if (data.kind === 'key') return pressKey(data.key);
    if (data.kind === 'result') {
      const call = waiting.get(data.id);
      waiting.delete(data.id);
      if (data.error === undefined) call?.resolve(data.value);
      else call?.reject(new Error(data.error));
      return;
    }
    try {
      const value = await run(data.script);
      say({ kind: 'result', id: data.id, value: value === undefined ? undefined : JSON.parse(JSON.stringify(value)) });
    } catch (error) {
      say({ kind: 'result', id: data.id, error: String(error) });
    }
  };
}
