/*
 * Opens page documents that talk to a `ProviderTab` with no browser behind them. Attaching a tab
 * hands over its message handler; a document sends its requests straight to that handler and
 * collects the events that the tab evaluates in it. Tabs of one instance share its bridge and its
 * clock.
 */
import { FakeClock } from '#/platform/clock/fake_clock';
import type { PageDocument } from '#/platform/web_views/web_views';
import { ProviderTab, type ProviderTabBridge } from '../frame/provider_tab';

type Handler = (values: readonly unknown[], document: PageDocument) => Promise<string>;

interface ProviderTabInTest {
  readonly handler: Handler;
  /** Takes the person's touches. */
  readonly surface: EventTarget;
}

/** Pages that ask a bridge, without a browser. */
export class ProviderPages {
  readonly clock = new FakeClock();
  readonly #bridge: ProviderTabBridge;
  #tabs = 0;

  constructor(bridge: ProviderTabBridge) {
    this.#bridge = bridge;
  }

  /** A document of a site in a tab of its own, or in that of another one. */
  async open(origin: string | null = 'https://shop.example', tab = this.#newTab()) {
    const events: unknown[] = [];
    const ended = Promise.withResolvers<void>();
    const document: PageDocument = {
      origin,
      isMainFrame: true,
      ended: ended.promise,
      // The script is a call such as `emit("token","{...}")`. What lies between the first "(" and
      // the last ")" is read as a JSON array, and its second item is JSON text again: the event.
      evaluate: async (script) => {
        const [, message = ''] = JSON.parse(
          `[${script.slice(script.indexOf('(') + 1, script.lastIndexOf(')'))}]`,
        );
        events.push(JSON.parse(message));
      },
    };
    // Awaited with the token alone, so the tab has dealt with the document before `open` returns.
    await tab.handler(['token'], document);
    return {
      tab,
      events,
      leave: () => ended.resolve(),
      /** The wallet's answer: its "result" or its "error". */
      request: async (method: string, params?: unknown) =>
        JSON.parse(await tab.handler(['token', JSON.stringify({ method, params })], document)),
    };
  }

  #newTab(): ProviderTabInTest {
    let handler: Handler = async () => '';
    const surface = new EventTarget();
    this.#tabs += 1;
    const tab = new ProviderTab(
      { bridge: this.#bridge, clock: this.clock, tab: { id: `tab ${this.#tabs}`, bridgeToken: 'token' } },
      { handler: 'request', emitter: 'emit', source: '', values: {} },
    );
    tab.attach({
      surface,
      handle: (_, answer) => {
        handler = answer;
      },
    });
    // Looks `handler` up at each call, so it reaches the one that `attach` put there.
    return { surface, handler: (...values) => handler(...values) };
  }
}
