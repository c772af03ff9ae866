import type { DeviceClock } from '#/platform/clock/device_clock';
import type { BrowserTabBinding, TabView } from '../frame/browser_tab_binding';
import { DappTab } from '../frame/dapp_tab';
import { functionIn } from '../frame/page_script_of';
import type { CompanionBridge } from './companion_bridge';
import pageScript from './companion_page_script.js?raw';

const unauthorized = '{"error":"Unauthorized request"}';

interface TabBindingParts {
  readonly bridge: Pick<CompanionBridge, 'handleRequest'>;
  readonly clock: Pick<DeviceClock, 'elapsed'>;
  readonly tabId: string;
  /** Known to the page's script and to nobody else. */
  readonly bridgeToken: string;
}

/** Gives the pages of one tab `window.zano`. */
export class CompanionTabBinding implements BrowserTabBinding {
  readonly userScripts: readonly string[];
  readonly #parts: TabBindingParts;
  readonly #tab: DappTab;

  constructor(parts: TabBindingParts) {
    this.#parts = parts;
    this.#tab = new DappTab(parts.tabId, parts.clock);
    this.userScripts = [`${functionIn(pageScript)}(callHandler, ${JSON.stringify(parts.bridgeToken)});`];
  }

  attach(view: TabView): void {
    const { bridge, bridgeToken } = this.#parts;
    view.handle('zanoCompanionRequest', async ([token, payload], caller) =>
      token === bridgeToken && typeof payload === 'string' && caller.isMainFrame
        ? bridge.handleRequest(this.#tab, caller, payload)
        : unauthorized,
    );
    this.#tab.follow(view.surface);
  }

  /** The tab's last document ends with it, and with that all that it asks. */
  detach(): void {}
}
