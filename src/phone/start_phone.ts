/*
 * Creates the browser phone, installs it for the client and joins one shared back step to the back
 * gesture; a test gets the same step through `window.phone`.
 */
import { navigator } from '@/core/router/navigator';
import { joinBackGesture } from '@/platform/page/back_gesture';
import { createBrowserPhone } from '@/platform/page/browser_phone';
import type { SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { createTestHand } from './test_hand';

/** Puts the phone under the client; its frame is drawn by `PhoneFrame`. */
export function startPhone(options: { test?: boolean }): SimulatedPhone {
  const phone = createBrowserPhone(() => navigator.canPop);
  installPhone(phone);
  const back = async () => {
    // The phone may use up the step itself; the navigator moves only when `goBack` returns false.
    if (!phone.goBack()) await navigator.back();
  };
  joinBackGesture(() => void back());
  if (options.test) window.phone = createTestHand(phone, back);
  return phone;
}
