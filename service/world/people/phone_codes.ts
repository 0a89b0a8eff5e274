import { randomInt } from 'node:crypto';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';

const LIFETIME = 10 * 60_000;
const TRIES = 5;

export const isPhone = (text: string) => /^1[3-9]\d{9}$/.test(text);

/** The codes that a real service would send by text message. */
export class PhoneCodes {
  private readonly sent = new Map<string, { code: string; time: number; tries: number }>();

  constructor(private readonly fixedCode: string) {}

  send(phone: string): void {
    if (!isPhone(phone)) throw new Refusal(Code.wrongPhone, '请输入正确的手机号码');
    const code = this.fixedCode || String(randomInt(1000, 10_000));
    this.sent.set(phone, { code, time: Date.now(), tries: 0 });
    if (!this.fixedCode) console.log(`${phone} 的验证码：${code}`);
  }

  /** A code works once. */
  use(phone: string, code: string): void {
    const sent = this.sent.get(phone);
    if (!sent || Date.now() - sent.time > LIFETIME) throw new Refusal(Code.wrongCode, '验证码已失效，请重新获取');
    if (++sent.tries > TRIES) throw new Refusal(Code.wrongCode, '尝试次数过多，请重新获取验证码');
    if (sent.code !== code) throw new Refusal(Code.wrongCode, '验证码错误');
    this.sent.delete(phone);
  }
}
