/*
 * Creates the browser's phone, installs it for the client, and gives the back gesture and, in
 * tests, `window.phone` one shared way back.
 */
import { navigator } from '@/core/router/navigator';
import { installPhone } from '../phone';
import { joinBackGesture } from './back_gesture';
import { createBrowserPhone } from './browser_phone';
import type { SimulatedPhone } from './phone';
import { createTestHand } from './test_hand';

/** Puts the phone under the client; its frame is drawn by `PhoneFrame`. */
export function startPhone(options: { test?: boolean }): SimulatedPhone {
  const phone = createBrowserPhone();
  installPhone(phone);
  // The phone gets the first chance; the router steps back only when `goBack` reports nothing
  // handled.
  const back = async () => {
    if (!phone.goBack()) await navigator.back();
  };
  joinBackGesture(() => void back());
  if (options.test) window.phone = createTestHand(phone, back);
  return phone;
}
