import type { Cancel } from '#/toolkit/cancel';
import { PendingAnswers } from '#/toolkit/pending_answers';
import { reportUncaught } from '#/toolkit/report_uncaught';
import type { HostLink } from './host_link';
import type { HostServices } from './host_services';
import { WireCodec } from './wire/wire_codec';

export const bridgePath = '/bridge';
/** The WebSocket sub-protocol; the second one offered carries the secret of this start. */
export const bridgeProtocol = 'rivevir-bridge-1';
export const secretProtocolPrefix = 'secret.';
/** A page told so was replaced by another one and must not come back by itself. */
export const openedElsewhereCode = 4001;
/** Another host uses the data of this one, which serves nobody any more. */
export const takenOverCode = 4002;

/** One end's raw road: whole binary messages, in order. */
export interface MessagePort {
  send(bytes: Uint8Array): void;
  onMessage(listener: (bytes: Uint8Array) => void): void;
}

/** What the page sends: its number for the call, "service.method", and the arguments. */
export type PageMessage = readonly [id: number, name: string, values: unknown[]];

/** What the host sends: the result of a call or the error that it threw, or an event by its name. */
export type HostMessage =
  readonly [id: number, succeeded: boolean, outcome: unknown] | readonly [event: string, values: unknown[]];

type AnyFunction = (...values: unknown[]) => unknown;

/**
 * The page's end: typed services to call, and the host's events. After `close` no call is sent or settled: a page
 * without its host is like a process that has ended, in which nothing goes on, not even the handling of errors.
 */
export function createHostLink(port: MessagePort): HostLink & { close(): void } {
  const codec = new WireCodec();
  const listeners = new Map<string, Set<AnyFunction>>();
  const answers = new PendingAnswers();
  let lastId = 0;
  let isClosed = false;

  const call = async (name: string, values: unknown[]): Promise<unknown> => {
    if (isClosed) {
      return new Promise(() => {});
    }
    lastId += 1;
    const message: PageMessage = [lastId, name, values];
    port.send(codec.encode(message));
    return answers.to(lastId);
  };
  const settle = (id: number, succeeded: boolean, outcome: unknown) => {
    if (isClosed) {
      return;
    }
    if (succeeded) {
      answers.resolve(id, outcome);
    } else {
      answers.reject(id, outcome);
    }
  };
  const tell = (event: string, values: unknown[]) => {
    for (const listener of [...(listeners.get(event) ?? [])]) {
      try {
        listener(...values);
      } catch (error) {
        reportUncaught(error);
      }
    }
  };
  port.onMessage((bytes) => {
    const message = codec.decode(bytes) as HostMessage;
    if (message.length === 3) {
      settle(...message);
    } else {
      tell(...message);
    }
  });

  return {
    services: serviceProxies(call),
    on(event, listener): Cancel {
      const set = listeners.get(event) ?? new Set();
      listeners.set(event, set);
      set.add(listener as AnyFunction);
      return () => set.delete(listener as AnyFunction);
    },
    close() {
      isClosed = true;
    },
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
