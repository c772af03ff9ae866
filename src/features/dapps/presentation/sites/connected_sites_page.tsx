/*
 * Loads the sites that the open wallet has granted something and hands them to
 * `ConnectedSitesView`, with null until the first load has ended. The effect runs again when the
 * wallet changes: it loads the chain for the coin, then the address, and `read` makes one `known`
 * state of both. Disconnecting uses the `sites` kept in that state and then reads the grants anew,
 * so the list follows the store.
 */
import { useEffect, useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { DappMessages } from '#/l10n/dapp_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import type { DappSites } from '../../frame/dapp_chain';
import { loadDappChain } from '../../load_dapp_chain';
import { ConnectedSitesView } from './connected_sites_view';
import { type SiteGrant, siteGrantsOf } from './site_grants_of';

export { initDappDependencies as register } from '../../injection_container';

interface KnownSites {
  readonly address: string | null;
  /** Null where web apps find no wallet. */
  readonly sites: DappSites | null;
  /**
   * A snapshot taken by `read`: it does not change with the store until `read` runs again.
   */
  readonly grants: readonly SiteGrant[];
}

/** The sites that may ask the open wallet, each with what it may know. */
export default function ConnectedSitesPage() {
  const route = useRoute();
  const { wallet } = sl.get(walletSessionManagerToken);
  const [known, setKnown] = useState<KnownSites | null>(null);
  useEffect(() => {
    // Set by the cleanup when the page closes or the wallet changes. Without it, a slow load for
    // the earlier wallet could overwrite the list of the present one.
    let isGone = false;
    const load = async () => {
      const chain = wallet && (await loadDappChain(wallet.coin));
      // An address that cannot be had becomes null, which ends in an empty list and not in a page
      // that loads forever.
      const address = wallet && (await wallet.getAddress().catch(() => null));
      if (!isGone) {
        setKnown(read(chain?.sites ?? null, address));
      }
    };
    void load();
    return () => {
      isGone = true;
    };
  }, [wallet]);

  const disconnect = async ({ address, host, origin }: SiteGrant) => {
    if (known?.sites) {
      // Holds the good outcome first and is replaced when disconnecting throws, so one message is
      // shown either way.
      let message = DappMessages.xBrowserSitesDisconnected(host);
      try {
        await known.sites.disconnect(origin, address);
      } catch (error) {
        AppLogger.w(`A site could not be disconnected: ${error}`);
        message = DappMessages.stillConnected(host);
      }
      // Read again after a failure too: the site then stays in the list for as long as the store
      // has it.
      setKnown(read(known.sites, known.address));
      sl.get(snackBarsToken).replace(message);
    }
  };
  return (
    <ConnectedSitesView
      coin={wallet?.coin ?? CoinType.zano}
      sites={known?.grants ?? null}
      onDisconnect={(site) => void disconnect(site)}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}

function read(sites: DappSites | null, address: string | null): KnownSites {
  // Without `sites` the list is empty, not null, since null would tell the view that the lookup
  // still goes on.
  return { sites, address, grants: sites ? siteGrantsOf(sites.grants(), address) : [] };
}
