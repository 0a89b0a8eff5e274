import { UserAPI } from '@/core/services/api/api_user';
import { phone as device } from '@/platform/phone';

const pause = 60_000;

/** When each number last got a code. It outlives the pages, so that going back and forth sends nothing twice. */
const sent = new Map<string, number>();
const sending = new Map<string, Promise<string | undefined>>();

/** The text messages with which a phone number is proven. */
export const PhoneCodes = {
  /** Seconds until this number may have another code. */
  secondsLeft(phone: string): number {
    const since = device.now() - (sent.get(phone) ?? Number.NEGATIVE_INFINITY);
    return since < 0 ? 0 : Math.max(0, Math.ceil((pause - since) / 1000));
  },

  /** Sends a code unless one has just been sent. Answers why that failed. */
  send(phone: string): Promise<string | undefined> {
    if (this.secondsLeft(phone) > 0) return Promise.resolve(undefined);
    const running = sending.get(phone) ?? request(phone).finally(() => sending.delete(phone));
    sending.set(phone, running);
    return running;
  },

  /** A code works once, also when nobody heard that it did; after that the number may have the next one at once. */
  used: (phone: string): void => void sent.delete(phone),
};

async function request(phone: string): Promise<string | undefined> {
  const { code, error } = await UserAPI.getVerifyCode(phone);
  if (code !== 1) return error || '验证码发送失败，请稍后重试';
  sent.set(phone, device.now());
  return undefined;
}
