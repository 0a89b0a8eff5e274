import type { HttpClient, HttpRequest } from '../contract/http';
import type { Mission, MissionEnd, Missions } from '../contract/missions';
import type { SecureStore } from '../contract/storage';
import { isDiskFull } from './storage/disk_full';

type Outcome = Omit<MissionEnd, 'arrivesWithin'>;

interface Kept {
  account: string;
  mark: string;
  note: string;
  /** Milliseconds since the epoch. */
  sent: number;
}

interface Known extends Kept {
  /** By the clock of this process, which nobody can set. What an earlier one has sent counts from this one's start. */
  since: number;
  outcome: Promise<Outcome>;
}

const prefix = 'mission ';
/** After a month nobody asks any more what became of it. */
const keptFor = 30 * 86_400_000;
/** Whoever ends the host gives it two seconds. */
const grace = 1500;

export function createMissions(http: HttpClient, store: SecureStore, limit: number) {
  const known = new Map<string, Known>();
  const running = new Set<Promise<Outcome>>();
  const loaded = load();

  /** What an earlier host had under way when it ended. */
  async function load(): Promise<void> {
    for (const name of await store.keys()) {
      if (!name.startsWith(prefix)) continue;
      const kept = JSON.parse((await store.read(name)) ?? 'null') as Kept | null;
      if (kept && Date.now() - kept.sent < keptFor)
        known.set(name.slice(prefix.length), {
          ...kept,
          since: performance.now(),
          outcome: Promise.resolve({ state: 'lost' }),
        });
      // On a full disk it stays for the next start.
      else await store.remove(name).catch(() => {});
    }
  }

  async function send(id: string, kept: Kept, request: HttpRequest): Promise<Outcome> {
    let hasLeft = false;
    try {
      // Whatever happens from now on, the next host knows that it may have arrived.
      await store.write(prefix + id, JSON.stringify(kept));
      const timeouts = { connect: request.timeouts?.connect, total: limit };
      const onStart = () => {
        hasLeft = true;
      };
      return { state: 'answered', reply: await http.request({ ...request, timeouts }, { onStart }) };
    } catch (error) {
      if (hasLeft) return { state: 'lost' };
      await store.remove(prefix + id).catch(() => {});
      return { state: 'unsent', isDiskFull: isDiskFull(error) };
    }
  }

  function begin({ id, account, mark, note, request }: Mission): Known {
    const kept = { account, mark, note, sent: Date.now() };
    const since = performance.now();
    const isBusy = [...known.values()].some((one) => one.account === account && one.mark === mark);
    if (isBusy) return { ...kept, since, outcome: Promise.resolve({ state: 'unsent' }) };
    const outcome = send(id, kept, request);
    running.add(outcome);
    void outcome.then(() => running.delete(outcome));
    const one = { ...kept, since, outcome };
    known.set(id, one);
    return one;
  }

  async function endOf({ since, outcome }: Known): Promise<MissionEnd> {
    const end = await outcome;
    return { ...end, arrivesWithin: Math.max(0, since + limit - performance.now()) };
  }

  const modules: Missions = {
    async run(mission) {
      await loaded;
      return endOf(known.get(mission.id) ?? begin(mission));
    },
    async end(id) {
      await loaded;
      const one = known.get(id);
      return one ? endOf(one) : { state: 'unsent', arrivesWithin: 0 };
    },
    async open() {
      await loaded;
      return [...known].map(([id, { account, mark, note }]) => ({ id, account, mark, note }));
    },
    async done(id) {
      await loaded;
      if (known.delete(id)) await store.remove(prefix + id);
    },
  };
  return {
    modules,
    /** Lets what is under way come to its end, as long as there is time. */
    async close(): Promise<void> {
      let timer: NodeJS.Timeout | undefined;
      const tooLong = new Promise((resolve) => {
        timer = setTimeout(resolve, grace);
      });
      await Promise.race([Promise.all(running), tooLong]);
      clearTimeout(timer);
    },
  };
}
