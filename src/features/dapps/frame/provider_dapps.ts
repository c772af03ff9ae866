/*
 * Joins one chain's bridge, permission store and two factories into the `DappChain` that the
 * browser works with. The device's clock and the wallet's identity are obtained once and shared by
 * all tabs bound later. Listing sites reads the store, while disconnecting one goes through the
 * bridge.
 */
import type { DappPermissionStore } from '#/core/dapps/dapp_permission_store';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import type { DappChain, ShownTabs } from './dapp_chain';
import type { ProviderBridge, ProviderPrompter } from './provider_bridge';
import type { ProviderBinding, ProviderTab, ProviderTabBridge } from './provider_tab';
import { loadWalletIdentity } from './wallet_identity';

interface ProviderDappsParts<Prompter extends ProviderPrompter> {
  readonly bridge: ProviderTabBridge & Pick<ProviderBridge<WalletBase, Prompter>, 'prompts' | 'revoke'>;
  readonly permissions: DappPermissionStore;
  /** Null for pages that find no wallet. */
  readonly bind: (parts: ProviderBinding) => ProviderTab | null;
  readonly prompterFor: (router: Router, tabs: ShownTabs) => Prompter;
}

/** What the browser knows of a chain whose pages ask such a bridge. */
export async function providerDapps<Prompter extends ProviderPrompter>({
  bridge,
  permissions,
  bind,
  prompterFor,
}: ProviderDappsParts<Prompter>): Promise<DappChain> {
  const { clock, packageInfo } = sl.get(deviceToken);
  // Awaited before anything is returned: if the app's icon can't be fetched, this rejects and the
  // caller gets no chain at all.
  const identity = await loadWalletIdentity(packageInfo);
  return {
    sites: {
      // Read anew on each call, so the list isn't frozen at loading time.
      grants: () => permissions.all,
      disconnect: (origin, address) => bridge.revoke(origin, address),
    },
    // A null from `bind` is passed on as it is.
    bindTab: (tab) => bind({ bridge, clock, identity, tab }),
    installPrompter: (router, tabs) => bridge.prompts.install(prompterFor(router, tabs)),
  };
}
