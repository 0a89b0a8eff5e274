/*
 * Forwards each property read to whichever phone is installed at that moment, so modules may
 * import `phone` before `installPhone` has run.
 */
import type { Phone } from './contract/phone';

let installed: Phone | undefined;

export function installPhone(phone: Phone): void {
  installed = phone;
}

/** The phone that the client runs on. */
export const phone: Phone = new Proxy({} as Phone, {
  get: (_, name: keyof Phone) => {
    if (!installed) throw new Error('The phone is not installed yet');
    const value = installed[name];
    // Bound to the installed phone, because `this` would otherwise be the proxy.
    return typeof value === 'function' ? value.bind(installed) : value;
  },
});
