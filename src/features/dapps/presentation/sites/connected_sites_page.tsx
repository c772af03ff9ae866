import { useEffect, useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { companionPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { BrowserMessages } from '#/l10n/browser_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { ConnectedSitesView } from './connected_sites_view';
import { type SiteGrant, siteGrantsOf } from './site_grants_of';

export { initDappDependencies as register } from '../../injection_container';

/** The sites that may ask the open wallet, each with what it may know. */
export default function ConnectedSitesPage() {
  const route = useRoute();
  const { wallet } = sl.get(walletSessionManagerToken);
  const store = sl.get(companionPermissionStoreToken);
  const [sites, setSites] = useState<readonly SiteGrant[] | null>(null);
  const [address, setAddress] = useState<string | null>(null);
  useEffect(() => {
    let isGone = false;
    const show = (address: string | null) => {
      if (!isGone) {
        setAddress(address);
        setSites(siteGrantsOf(store.all, address));
      }
    };
    if (wallet) {
      wallet.getAddress().then(show, () => show(null));
    } else {
      show(null);
    }
    return () => {
      isGone = true;
    };
  }, [store, wallet]);

  const disconnect = async ({ address: granted, host, origin }: SiteGrant) => {
    await store.revoke(origin, granted);
    setSites(siteGrantsOf(store.all, address));
    sl.get(snackBarsToken).replace(BrowserMessages.xBrowserSitesDisconnected(host));
  };
  return (
    <ConnectedSitesView
      coin={wallet?.coin ?? CoinType.zano}
      sites={sites}
      onDisconnect={(site) => void disconnect(site)}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}
