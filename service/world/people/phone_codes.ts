/*
 * Issues codes for phone numbers and checks them, with one entry per number in memory. Sending
 * replaces the entry, which restarts its lifetime and its tries; a successful use removes it.
 */
import { randomInt } from 'node:crypto';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { ServiceSettings } from '../../settings';

const LIFETIME = 10 * 60_000;
const TRIES = 5;

export const isPhone = (text: string) => /^1[3-9]\d{9}$/.test(text);

/** The codes that show whose a phone number is. */
export class PhoneCodes {
  private readonly sent = new Map<string, { code: string; time: number; tries: number }>();

  constructor(private readonly settings: Pick<ServiceSettings, 'fixedCode' | 'sendText'>) {}

  /** Answers the text message that the phone gets. */
  send(phone: string): string[] {
    if (!isPhone(phone)) throw new Refusal(Code.wrongPhone, '请输入正确的手机号码');
    const { fixedCode, sendText } = this.settings;
    // The upper bound of randomInt is exclusive, so a random code runs from 1000 to 9999 and has
    // four digits.
    const code = fixedCode || String(randomInt(1000, 10_000));
    this.sent.set(phone, { code, time: Date.now(), tries: 0 });
    if (fixedCode) return [];
    const text = `【云帆】验证码 ${code}，10 分钟内有效，请勿告诉他人。`;
    sendText(phone, text);
    return [text];
  }

  /** A code works once. */
  use(phone: string, code: string): void {
    const sent = this.sent.get(phone);
    if (!sent || Date.now() - sent.time > LIFETIME) throw new Refusal(Code.wrongCode, '验证码已失效，请重新获取');
    // Counted before the comparison, so the sixth call on an entry fails even with the right code.
    if (++sent.tries > TRIES) throw new Refusal(Code.wrongCode, '尝试次数过多，请重新获取验证码');
    if (sent.code !== code) throw new Refusal(Code.wrongCode, '验证码错误');
    this.sent.delete(phone);
  }
}
