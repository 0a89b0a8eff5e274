import type { Rule, SeenRequest } from '../../service/wire/control';

/** The local service's control door: makes the world go wrong and tells what arrived. */
export class ServiceDoor {
  constructor(readonly address: string) {}

  /** From now on this path goes wrong as the rule says; a path may end in "*". */
  async rule(rule: Rule): Promise<void> {
    await this.post('rules', rule);
  }

  /** The speed in kbit/s that all answers share from now on; 0 takes the limit away. */
  async line(kilobits: number): Promise<void> {
    await this.post('line', { kilobits });
  }

  /** Everything goes well again, and at full speed; or what is asked for at one path. What was delayed goes on. */
  async clearRules(path?: string): Promise<void> {
    await this.ask('DELETE', `rules${path ? `?path=${encodeURIComponent(path)}` : ''}`);
  }

  async requests(path?: string): Promise<SeenRequest[]> {
    const answer = await this.ask('GET', `requests${path ? `?path=${encodeURIComponent(path)}` : ''}`);
    return (answer as { requests: SeenRequest[] }).requests;
  }

  async clearRequests(): Promise<void> {
    await this.ask('DELETE', 'requests');
  }

  async reset(): Promise<void> {
    await this.post('reset', {});
  }

  /** Any other change that the door offers, such as a payment that arrives. */
  async post<Answer = unknown>(action: string, content: unknown): Promise<Answer> {
    return (await this.ask('POST', action, content)) as Answer;
  }

  /** Changes the account that the client uses, such as its money or its level; tells what it holds then, in fen. */
  async changeViewer(change: object): Promise<{ id: number; guid: string; balance: number }> {
    const me = (await this.requests('/user/user_info')).at(-1);
    const { user_guid: guid } = me!.device as { user_guid: string };
    return (await this.ask('POST', 'account', { ...change, guid })) as {
      id: number;
      guid: string;
      balance: number;
    };
  }

  /** Lets money for an order arrive, gives an order up, or lets channels refuse; tells the number of the newest order. */
  async payments(change: { arrived?: string; cancelled?: string; refusing?: number[] }): Promise<{ newest: string }> {
    return (await this.ask('POST', 'payments', change)) as { newest: string };
  }

  private async ask(method: string, action: string, content?: unknown): Promise<unknown> {
    const reply = await fetch(`${this.address}/_control/${action}`, {
      method,
      body: content === undefined ? undefined : JSON.stringify(content),
    });
    const answer: unknown = await reply.json();
    if (!reply.ok) throw new Error(`${method} /_control/${action}: ${JSON.stringify(answer)}`);
    return answer;
  }
}
