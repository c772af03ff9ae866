import { inspect } from 'node:util';
import type { HostMessage, MessagePort, PageMessage } from '#/platform/bridge_protocol';
import { WireCodec } from '#/platform/wire/wire_codec';
import { type Release, releaseAll } from '../release_all';
import type { HostLog, HostServiceTable, PageSession } from '../services/host_service';
import { holdsMoreValues } from './holds_more_values';

/** No call of the app has nearly as many. Unpacked, they would fill the memory of the host. */
const valueLimit = 1_000_000;

type AnyFunction = (...values: unknown[]) => unknown;

export interface PageConnection {
  /** Releases all that the page held. Calls still running go on, but their outcome is told to nobody. */
  end(): Promise<void>;
}

/** Answers one page over one road until `end` is called. A malformed message throws into the road. */
export function connectPage(services: HostServiceTable, port: MessagePort, log: HostLog): PageConnection {
  const codec = new WireCodec();
  const releases: Release[] = [];
  let ended: Promise<void> | null = null;

  const send = (message: HostMessage) => {
    if (!ended) {
      port.send(codec.encode(message));
    }
  };
  const sendError = (id: number, thrown: unknown) => {
    const error =
      thrown instanceof Error ? thrown : new Error(typeof thrown === 'string' ? thrown : inspect(thrown));
    try {
      send([id, false, error]);
    } catch (reason) {
      send([id, false, new Error(`${error} (its details can not be sent: ${reason})`)]);
    }
  };
  const functions = listFunctions(services, {
    emit: (event, ...values) => send([event, values]),
    onEnd: (release) => releases.push(release),
  });
  const answer = async ([id, name, values]: PageMessage) => {
    try {
      const called = functions.get(name);
      if (!called) {
        throw new TypeError(`The host has no function "${name}".`);
      }
      send([id, true, await called(...values)]);
    } catch (error) {
      sendError(id, error);
    }
  };
  port.onMessage((bytes) => {
    // Calls under way when the next page came: they would change its data, and nobody would release what they open.
    if (ended) {
      return;
    }
    if (bytes.length > valueLimit && holdsMoreValues(bytes, valueLimit)) {
      throw new RangeError('The message holds too many values.');
    }
    const message = codec.decode(bytes);
    if (!isPageMessage(message)) {
      throw new TypeError('The message is no call.');
    }
    void answer(message);
  });

  return {
    end() {
      ended ??= releaseAll('the page', releases, log);
      return ended;
    },
  };
}

/** Only a service's own members are listed, so nothing that it inherits can be called. */
function listFunctions(services: HostServiceTable, session: PageSession): Map<string, AnyFunction> {
  const functions = new Map<string, AnyFunction>();
  for (const [name, service] of Object.entries(services)) {
    const face = service.connect(session) as unknown as Record<string, AnyFunction>;
    for (const method of Object.keys(face)) {
      functions.set(`${name}.${method}`, (...values) => face[method]?.(...values));
    }
  }
  return functions;
}

function isPageMessage(message: unknown): message is PageMessage {
  return (
    Array.isArray(message) &&
    typeof message[0] === 'number' &&
    typeof message[1] === 'string' &&
    Array.isArray(message[2])
  );
}
