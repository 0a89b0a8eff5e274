import { createBirpc } from 'birpc';
import type { WebSocket } from 'ws';
import { PlatformFailure } from '../../contract/failure';
import type { Host } from '../../contract/host';
import { deserialize, type HostEnd, type PageEnd, serialize, toOutcome } from '../../link/protocol';

/** Serves one page's calls until its socket closes; what still runs then is cancelled. */
export function serveLink(socket: WebSocket, host: Host): void {
  const running = new Map<number, AbortController>();
  const modules = host as unknown as Record<string, Record<string, (...args: unknown[]) => unknown> | undefined>;

  const rpc = createBirpc<PageEnd, HostEnd>(
    {
      async call(id, module, method, args, callbacks) {
        const target = Object.hasOwn(modules, module) ? modules[module] : undefined;
        const work = target?.[method];
        if (!target || typeof work !== 'function' || method === 'constructor' || method in Object.prototype)
          return toOutcome(new PlatformFailure('not_found', `There is no ${module}.${method}`));

        const controller = new AbortController();
        running.set(id, controller);
        const last = args.at(-1);
        const options = (
          last && typeof last === 'object' && !Array.isArray(last) && !(last instanceof Uint8Array) ? last : undefined
        ) as Record<string, unknown> | undefined;
        if (options && (callbacks.length > 0 || args.length > 1)) {
          options.signal = controller.signal;
          for (const name of callbacks) options[name] = (...values: unknown[]) => rpc.callback(id, name, values);
        }
        try {
          return { value: await work.apply(target, args) };
        } catch (error) {
          return toOutcome(error);
        } finally {
          running.delete(id);
        }
      },
      cancel(id, reason) {
        running.get(id)?.abort(reason);
      },
    },
    {
      post: (data) => {
        if (socket.readyState === socket.OPEN) socket.send(data);
      },
      on: (listener) => {
        socket.on('message', (data: Uint8Array) => listener(data));
      },
      serialize,
      deserialize,
      timeout: -1,
      eventNames: ['callback'],
    },
  );
  socket.on('close', () => {
    for (const controller of running.values()) controller.abort('The page went away');
    rpc.$close();
  });
}
