import { AppLogger } from '#/core/utils/logger';
import { writeJson } from '#/core/utils/write_json';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { PageDocument, WebView } from '#/platform/web_views/web_views';
import { withTimeLimit } from '#/toolkit/timers';
import type { BrowserTabBinding } from './browser_tab_binding';
import type { DappChainTab } from './dapp_chain';
import { DappTab } from './dapp_tab';
import { EthRpcError } from './eth_rpc_error';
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

/** What the binding of a chain makes its tabs from. */
export interface ProviderBinding {
  readonly bridge: ProviderTabBridge;
  readonly clock: Pick<DeviceClock, 'elapsed'>;
  readonly identity: WalletIdentity;
  readonly tab: DappChainTab;
}

interface ProviderTabParts {
  readonly bridge: ProviderTabBridge;
  readonly clock: Pick<DeviceClock, 'elapsed'>;
  readonly tabId: string;
  /** Known to the page's script and to nobody else. */
  readonly bridgeToken: string;
  readonly userScripts: readonly string[];
  /** Under which the page's script asks, such as "ethProviderRequest". */
  readonly handler: string;
  /** The page's function that takes events, such as "__twEthEmit". */
  readonly emitter: string;
}

/** Joins the pages of one tab to the bridge of its chain. */
export class ProviderTab implements BrowserTabBinding {
  readonly dappTab: DappTab;
  readonly userScripts: readonly string[];
  readonly #parts: ProviderTabParts;
  readonly #documents = new Set<PageDocument>();

  constructor(parts: ProviderTabParts) {
    this.#parts = parts;
    this.dappTab = new DappTab(parts.tabId, parts.clock);
    this.userScripts = parts.userScripts;
  }

  attach(view: Pick<WebView, 'handle'>): void {
    const { bridge, bridgeToken, handler } = this.#parts;
    view.handle(handler, async ([token, payload], document) => {
      if (token !== bridgeToken || !document.isMainFrame) {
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
    bridge.attachTab(this);
  }

  detach(): void {
    this.#parts.bridge.detachTab(this);
  }

  /** To the tab's page, if it is one of this site. Resolves when the page has heard of it, or never will. */
  async emit(event: string, payload: unknown, origin?: string): Promise<void> {
    const documents = [...this.#documents].filter((page) => origin === undefined || page.origin === origin);
    await Promise.all(documents.map((document) => this.emitTo(document, event, payload)));
  }

  async emitTo(document: PageDocument, event: string, payload: unknown): Promise<void> {
    const { bridgeToken, emitter } = this.#parts;
    const message = JSON.stringify(writeJson({ event, payload }));
    const delivery = document.evaluate(`window.${emitter}(${JSON.stringify(bridgeToken)}, ${message})`);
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
    void this.#parts.bridge.syncDocument(this, document);
  }
}
