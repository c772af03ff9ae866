import { createBirpc } from 'birpc';
import type { Cancel } from './cancel';
import type { HostLink } from './host_link';
import type { HostEvents, HostServices } from './host_services';
import { WireCodec } from './wire/wire_codec';

/** The WebSocket sub-protocol; the second one offered carries the secret of this start. */
export const bridgeProtocol = 'rivevir-bridge-1';
export const secretProtocolPrefix = 'secret.';

/** One end's raw road: whole binary messages, in order. */
export interface MessagePort {
  send(bytes: Uint8Array): void;
  onMessage(listener: (bytes: Uint8Array) => void): void;
}

export interface PageFunctions {
  event(name: keyof HostEvents, values: unknown[]): void;
}

type AnyFunction = (...values: unknown[]) => unknown;

/** The page's end: typed services to call, and the host's events. */
export function createHostLink(port: MessagePort): HostLink & { close(error: Error): void } {
  const codec = new WireCodec();
  const listeners = new Map<string, Set<AnyFunction>>();
  const functions: PageFunctions = {
    event(name, values) {
      for (const listener of [...(listeners.get(name) ?? [])]) {
        listener(...values);
      }
    },
  };
  const rpc = createBirpc<Record<string, AnyFunction>, PageFunctions>(functions, {
    post: (message) => port.send(codec.encode(message)),
    on: (listener) => port.onMessage((bytes) => listener(codec.decode(bytes))),
    timeout: -1,
  });
  return {
    services: serviceProxies((name, values) => rpc.$call(name, ...values)),
    on(event, listener): Cancel {
      const set = listeners.get(event) ?? new Set();
      listeners.set(event, set);
      set.add(listener as AnyFunction);
      return () => set.delete(listener as AnyFunction);
    },
    close: (error) => rpc.$close(error),
  };
}

/** `services.files.exists(path)` becomes the call "files.exists" with `[path]`. */
export function serviceProxies(call: (name: string, values: unknown[]) => Promise<unknown>): HostServices {
  const proxies = new Map<string, object>();
  return new Proxy({} as HostServices, {
    get(_, service) {
      if (typeof service !== 'string' || service === 'then') {
        return undefined;
      }
      let proxy = proxies.get(service);
      if (!proxy) {
        proxy = new Proxy(
          {},
          {
            get: (_target, method) =>
              typeof method === 'string' && method !== 'then'
                ? (...values: unknown[]) => call(`${service}.${method}`, values)
                : undefined,
          },
        );
        proxies.set(service, proxy);
      }
      return proxy;
    },
  });
}
