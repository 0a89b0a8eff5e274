import { appLog } from '@/core/utils/log_service';
import { decodeObject, isObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';

/** How long a resolver may keep silent before the next one is asked as well. */
const headStart = 1_000;
const limit = 5_000;
const textRecord = 16;

async function ask(resolver: string, name: string): Promise<string> {
  try {
    const { text } = await host.http.request({
      url: `${resolver}?type=${textRecord}&name=${name}`,
      timeouts: { connect: limit, send: limit, receive: limit },
    });
    const answers = decodeObject(text)?.Answer;
    const first: unknown = Array.isArray(answers) ? answers[0] : undefined;
    return isObject(first) ? String(first.data ?? '').replaceAll('"', '') : '';
  } catch (error) {
    appLog(`DNS服务查询失败：${error}`);
    return '';
  }
}

export const DnsResolve = {
  get DNSOverServers(): readonly string[] {
    return settings().discovery.resolvers;
  },

  /**
   * The text record of a name, from the first resolver that has one; empty when none has. They are asked in their
   * order, the next one as soon as the one before has failed or kept silent for a moment, and each once more: a start
   * must not end for a moment's trouble.
   */
  QueryTxt(name: string): Promise<string> {
    const resolvers = [...DnsResolve.DNSOverServers, ...DnsResolve.DNSOverServers];
    return new Promise((resolve) => {
      let timer: ReturnType<typeof setTimeout> | undefined;
      let running = 0;
      const settle = (text: string) => {
        clearTimeout(timer);
        resolvers.length = 0;
        resolve(text);
      };
      const askNext = async () => {
        clearTimeout(timer);
        const resolver = resolvers.shift();
        if (resolver === undefined) {
          if (running === 0) settle('');
          return;
        }
        running++;
        timer = setTimeout(askNext, headStart);
        const text = await ask(resolver, name);
        running--;
        if (text !== '') settle(text);
        else void askNext();
      };
      void askNext();
    });
  },
};
