/*
 * Picks text messages out of the headers of HTTP answers and passes them to whoever watches the
 * same instance. A text that arrives while nobody watches is dropped.
 */
import { EventEmitter, on } from 'node:events';
import type { HttpClient } from '../contract/http';
import type { System } from '../contract/system';

const isOnThisComputer = (url: string) => /^(127\.0\.0\.1|localhost)$/.test(new URL(url).hostname);

/** A service on this computer has no telephone network: its text messages come along with its answers. */
export class TextMessages {
  private readonly news = new EventEmitter();

  from<Client extends HttpClient>(http: Client): Client {
    const request: HttpClient['request'] = async (request, options) => {
      const reply = await http.request(request, options);
      const texts = reply.headers['text-messages'];
      if (texts && isOnThisComputer(request.url))
        for (const text of texts.split(',')) this.news.emit('text', decodeURIComponent(text));
      return reply;
    };
    return { ...http, request };
  }

  readonly watch: System['watchTexts'] = async ({ onText, signal }) => {
    for await (const [text] of on(this.news, 'text', { signal })) onText(text);
  };
}
