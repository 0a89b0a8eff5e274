import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base, expect, type Page } from '@playwright/test';
import type { TestHand } from '@/phone/test_hand';
import type { SettingsFile } from '@/platform/contract/settings';
import { Finger } from './finger';
import { type Program, startProgram } from './program';
import { ServiceDoor } from './service_door';

export { expect };

/** A phone writes after it has answered. */
export const keptIn = (data: string): Promise<string> =>
  readFile(join(data, 'system/preferences.json'), 'utf8').catch(() => '');

/** Waits for the home. A busy machine may miss the limits of a start, which then offers to try again. */
export async function atHome(page: Page): Promise<void> {
  const home = page.getByTestId('home');
  const again = page.getByRole('button', { name: '重新加载' });
  await expect(async () => {
    await expect(home.or(again).first()).toBeVisible();
    if (await again.isVisible()) await again.click();
    await expect(home).toBeVisible({ timeout: 10_000 });
  }).toPass({ timeout: 60_000 });
}

/** `window.phone`, reached from the test's side. */
export type PhoneHand = {
  [Name in keyof TestHand]: TestHand[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Awaited<Result>>
    : () => Promise<TestHand[Name]>;
};

/** A client of its own for each scenario: own processes, ports and files. */
export class Client {
  private constructor(
    readonly data: string,
    private readonly hostArgs: string[],
    private host: Program,
    private serviceProgram: Program,
  ) {}

  /** `more` goes to the host, such as another page than the client's. */
  static async start(settings: SettingsFile, ...more: string[]): Promise<Client> {
    const data = await mkdtemp(join(tmpdir(), 'lumacast-'));
    const file = join(data, 'settings.json');
    await writeFile(file, JSON.stringify(settings));
    const service = await startProgram('service', ['--data', join(data, 'service'), '--test']);
    const hostArgs = ['--data', data, '--service', service.said.address, '--test', '--settings', file, ...more];
    return new Client(data, hostArgs, await startProgram('host', hostArgs), service);
  }

  /** Another phone, on the same service. */
  async another(...more: string[]): Promise<Client> {
    const data = await mkdtemp(join(this.data, 'another-'));
    const args = [...this.hostArgs.map((arg) => (arg === this.data ? data : arg)), ...more];
    return new Client(data, args, await startProgram('host', args), this.serviceProgram);
  }

  /** Where a browser opens this client. */
  get address(): string {
    return this.host.said.address;
  }

  get service(): string {
    return this.serviceProgram.said.address;
  }

  async open(page: Page): Promise<void> {
    await page.goto(this.address);
  }

  /** The same, and waits until the home stands. */
  async openHome(page: Page): Promise<void> {
    await this.open(page);
    await atHome(page);
  }

  /** What the phone has written down, to be waited for before the page is loaded again: `expect.poll(client.kept)`. */
  readonly kept = () => keptIn(this.data);

  /** Kills the host as a crash would; `startHost` brings it back at its old address. */
  stopHost(): Promise<void> {
    return this.host.kill();
  }

  async startHost(): Promise<void> {
    // Something else on this machine may hold the port for a moment.
    this.host = await startProgram('host', [...this.hostArgs, '--port', String(this.host.said.port), '--again']);
  }

  stopService(): Promise<void> {
    return this.serviceProgram.kill();
  }

  /** `--remember` makes the service keep what people do. */
  async startService(...more: string[]): Promise<void> {
    const { port } = new URL(this.service);
    const args = ['--port', port, '--data', join(this.data, 'service'), '--test', ...more];
    this.serviceProgram = await startProgram('service', args);
  }

  async close(): Promise<void> {
    await Promise.all([this.host.kill(), this.serviceProgram.kill()]);
    await rm(this.data, { recursive: true, force: true });
  }
}

/** The phone whose screen this page is. */
export const phoneOf = (page: Page): PhoneHand =>
  new Proxy({} as PhoneHand, {
    get:
      (_, name: keyof TestHand) =>
      (...args: unknown[]) =>
        page.evaluate(
          ([name, args]) => {
            const member: unknown = window.phone![name];
            return typeof member === 'function' ? member(...args) : member;
          },
          [name, args] as const,
        ),
  });

interface Fixtures {
  /** What a settings file says, such as another device: `test.use({ settings: { device: { sdkLevel: 28 } } })`. */
  settings: SettingsFile;
  client: Client;
  service: ServiceDoor;
  phone: PhoneHand;
  finger: Finger;
  /** Fails the scenario when the page had an error that nobody caught; a failed one tells what the client said. */
  noPageErrors: undefined;
}

/**
 * A scenario first says how the world is (`service.rule(…)`), then opens the client (`client.open(page)`),
 * then does what a person would do. `phone` is the device in the person's hand.
 */
export const test = base.extend<Fixtures>({
  settings: [{}, { option: true }],
  client: async ({ settings }, use) => {
    const client = await Client.start(settings);
    await use(client);
    await client.close();
  },
  service: ({ client }, use) => use(new ServiceDoor(client.service)),
  phone: ({ page }, use) => use(phoneOf(page)),
  finger: async ({ page }, use) => use(new Finger(await page.context().newCDPSession(page), page)),
  noPageErrors: [
    async ({ page }, use, info) => {
      const errors: string[] = [];
      const said: string[] = [];
      page.on('pageerror', (error) => errors.push(`${error}\n${error.stack ?? ''}`));
      page.on('console', (message) => said.push(`${message.type()} ${message.text()}`));
      await use(undefined);
      if (info.status !== info.expectedStatus) await writeFile(info.outputPath('client.log'), said.join('\n'));
      // Work in the background may end with a host that the scenario killed.
      const found = errors.filter((error) => !error.includes('The host went away'));
      expect(found, 'errors that nobody caught').toEqual([]);
    },
    { auto: true },
  ],
});
