/*
 * Exposes the functions of all services to one page through birpc, under names such as
 * `preferences.write`, with a codec between its messages and the bytes of the port. The services
 * share one session, through which they emit events and register what must be released at the end.
 */
import { createBirpc } from 'birpc';
import type { MessagePort, PageFunctions } from '#/platform/bridge_protocol';
import { WireCodec } from '#/platform/wire/wire_codec';
import type { HostLog, HostServiceTable, PageSession } from './host_service';

type AnyFunction = (...values: unknown[]) => unknown;

/** Answers one page over one road until `end` is called, which releases all that the page held. */
export function connectPage(
  services: HostServiceTable,
  port: MessagePort,
  log: HostLog,
): { end(): Promise<void> } {
  const releases: Array<() => void | Promise<void>> = [];
  let ended = false;
  const codec = new WireCodec();
  const session: PageSession = {
    // `rpc` is created only after all services are connected, so a service that emits from within
    // `connect` would throw.
    emit(event, ...values) {
      if (!ended) {
        void rpc.event.asEvent(event, values);
      }
    },
    onEnd: (release) => releases.push(release),
  };
  const functions: Record<string, AnyFunction> = Object.create(null);
  for (const [name, service] of Object.entries(services)) {
    const face = service.connect(session) as unknown as Record<string, AnyFunction>;
    for (const method of Object.keys(face)) {
      functions[`${name}.${method}`] = async (...values) => face[method]?.(...values);
    }
  }
  const rpc = createBirpc<PageFunctions, Record<string, AnyFunction>>(functions, {
    post: (message) => {
      if (!ended) {
        port.send(codec.encode(message));
      }
    },
    on: (listener) => port.onMessage((bytes) => listener(codec.decode(bytes))),
    timeout: -1,
  });
  return {
    async end() {
      // Set first, so that nothing a release does still emits or posts to the page.
      ended = true;
      rpc.$close();
      // Last registered goes first, one at a time; a failure is logged and the rest still run.
      for (const release of releases.reverse()) {
        try {
          await release();
        } catch (error) {
          log.warn(`Host: could not release what the page held: ${error}`);
        }
      }
    },
  };
}
