import { AppLogger } from '#/core/utils/logger';
import { writeJson } from '#/core/utils/write_json';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { PageDocument } from '#/platform/web_views/web_views';
import { withTimeLimit } from '#/toolkit/timers';
import type { BrowserTabBinding, TabView } from './browser_tab_binding';
import type { DappChainTab } from './dapp_chain';
import { DappTab } from './dapp_tab';
import { EthRpcError } from './eth_rpc_error';
import { type ProviderNames, providerScript } from './page_script_of';
import { encodeEthError } from './rpc_answers';
import type { WalletIdentity } from './wallet_identity';

/** A page that stands still, as below an open dialog, holds nobody up for longer. */
const longestEventMs = 1_000;

/** The bridge of a chain, as its tabs know it. */
export interface ProviderTabBridge {
  attachTab(tab: ProviderTab): void;
  detachTab(tab: ProviderTab): void;
  handleRequest(tab: DappTab, document: PageDocument, payload: string): Promise<string>;
  /** Tells a new document of its account. */
  syncDocument(tab: ProviderTab, document: PageDocument): Promise<void>;
}

interface ProviderTabParts {
  readonly bridge: ProviderTabBridge;
  readonly clock: Pick<DeviceClock, 'elapsed'>;
  readonly tab: DappChainTab;
}

/** What the binding of a chain makes its tabs from. */
export interface ProviderBinding extends ProviderTabParts {
  readonly identity: WalletIdentity;
}

interface ProviderPageParts {
  /** Under which the page's script asks, such as "ethProviderRequest". */
  readonly handler: string;
  /** The page's function that takes events, such as "__twEthEmit". */
  readonly emitter: string;
  /** As `providerScript` takes them. */
  readonly source: string;
  readonly values: object;
  /** What runs before it. */
  readonly libraries?: readonly string[];
}

/** Joins the pages of one tab to the bridge of its chain. */
export class ProviderTab implements BrowserTabBinding {
  readonly dappTab: DappTab;
  readonly userScripts: readonly string[];
  readonly #bridge: ProviderTabBridge;
  readonly #names: ProviderNames;
  readonly #documents = new Set<PageDocument>();

  constructor(
    { bridge, clock, tab }: ProviderTabParts,
    { emitter, handler, libraries = [], source, values }: ProviderPageParts,
  ) {
    this.#bridge = bridge;
    this.#names = { token: tab.bridgeToken, handler, emitter };
    this.dappTab = new DappTab(tab.id, clock);
    this.userScripts = [...libraries, providerScript(source, this.#names, values)];
  }

  attach(view: TabView): void {
    const bridge = this.#bridge;
    const { handler, token } = this.#names;
    view.handle(handler, async ([given, payload], document) => {
      if (given !== token || !document.isMainFrame) {
        return encodeEthError(EthRpcError.unauthorized());
      }
      if (payload === undefined) {
        this.#greet(document);
        return 'null';
      }
      return typeof payload === 'string'
        ? bridge.handleRequest(this.dappTab, document, payload)
        : encodeEthError(EthRpcError.unauthorized());
    });
    this.dappTab.follow(view.surface);
    bridge.attachTab(this);
  }

  detach(): void {
    this.#bridge.detachTab(this);
  }

  /** To the tab's page, if it is one of this site. Resolves when the page has heard of it, or never will. */
  async emit(event: string, payload: unknown, origin?: string): Promise<void> {
    const documents = [...this.#documents].filter((page) => origin === undefined || page.origin === origin);
    await Promise.all(documents.map((document) => this.emitTo(document, event, payload)));
  }

  async emitTo(document: PageDocument, event: string, payload: unknown): Promise<void> {
    const { emitter, token } = this.#names;
    const message = JSON.stringify(writeJson({ event, payload }));
    const delivery = document.evaluate(`window.${emitter}(${JSON.stringify(token)}, ${message})`);
    try {
      await withTimeLimit(delivery, longestEventMs, () => null);
    } catch (error) {
      AppLogger.d(`dApp event ${event} not delivered: ${error}`);
    }
  }

  /** Each document says so when it begins. */
  #greet(document: PageDocument): void {
    if (this.#documents.has(document)) {
      return;
    }
    this.#documents.add(document);
    void document.ended.then(() => this.#documents.delete(document));
    void this.#bridge.syncDocument(this, document);
  }
}
