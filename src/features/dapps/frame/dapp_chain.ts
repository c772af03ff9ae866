import type { DappGrants } from '#/core/dapps/dapp_permission_store';
import type { Cancel } from '#/toolkit/cancel';
import type { Router } from '#/toolkit/navigation/router';
import type { BrowserTabBinding } from './browser_tab_binding';

/** Which of the browser's tabs people see. */
export interface ShownTabs {
  isShown(tabId: string): boolean;
  addListener(onChange: () => void): Cancel;
}

export interface DappChainTab {
  readonly id: string;
  /** Known to the page's scripts and to nobody else. */
  readonly bridgeToken: string;
}

/** The sites that know wallets of the chain. */
export interface DappSites {
  /** Read anew each time. */
  grants(): DappGrants;
  /** The site's open pages hear of it. */
  disconnect(origin: string, address: string): Promise<unknown>;
}

/** What the browser knows of a chain whose web apps find the open wallet. */
export interface DappChain {
  readonly sites: DappSites;
  /** Resolves once tabs can be bound, for chains whose pages need more than the rest of the app. */
  prepareTabs?(): Promise<void>;
  /** Null for pages that find no wallet. */
  bindTab(tab: DappChainTab): BrowserTabBinding | null;
  /** Until it is taken back, people are asked above this page what its tabs want of the wallet. */
  installPrompter(router: Router, tabs: ShownTabs): Cancel;
}
