import { createBirpc } from 'birpc';
import type { WebSocket } from 'ws';
import { PlatformFailure } from '../../contract/failure';
import type { Host } from '../../contract/host';
import { deserialize, type HostEnd, type PageEnd, serialize } from '../../link/protocol';

type Method = (...args: unknown[]) => unknown;

/** A method of a module; nothing that every object has. */
function find(host: Host, module: string, name: string): Method {
  const target: unknown = Object.hasOwn(host, module) ? host[module as keyof Host] : undefined;
  const method =
    typeof target === 'object' && target !== null && !(name in Object.prototype)
      ? (target as Record<string, unknown>)[name]
      : undefined;
  if (typeof method !== 'function') throw new PlatformFailure('not_found', `There is no ${module}.${name}`);
  return method.bind(target);
}

/** Serves one page's calls until its socket closes; what still runs then is cancelled. */
export function serveLink(socket: WebSocket, host: Host): void {
  const running = new Map<number, AbortController>();

  const call: HostEnd['call'] = async (id, module, name, args, callbacks) => {
    const method = find(host, module, name);
    // An argument that was left out on the page arrives as null.
    const given = args.map((one) => one ?? undefined);
    const controller = new AbortController();
    running.set(id, controller);
    if (callbacks) {
      const options = given.at(-1) as Record<string, unknown>;
      options.signal = controller.signal;
      for (const callback of callbacks)
        options[callback] = (...values: unknown[]) => {
          const done = rpc.callback(id, callback, values);
          // A module that does not wait for its listeners is not troubled by them either.
          done.catch(() => {});
          return done;
        };
    }
    try {
      return await method(...given);
    } finally {
      running.delete(id);
    }
  };

  const rpc = createBirpc<PageEnd, HostEnd>(
    { call, cancel: (id, reason) => running.get(id)?.abort(reason), ping: async () => {} },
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
      // An answer that cannot be sent becomes the call's failure.
      onGeneralError: () => true,
    },
  );
  socket.on('error', () => socket.terminate());
  socket.on('close', () => {
    for (const controller of running.values()) controller.abort('The page went away');
    rpc.$close();
  });
}
