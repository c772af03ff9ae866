/*
 * Decides whether the alias banner shows on the home. The chain must support aliases, the wallet
 * must have been synced while this component was mounted, and the controller must report no alias
 * and no dismissal. Declining goes back to the controller, whose changed state hides the banner.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import type { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { AliasBanner } from '#/features/aliases/presentation/alias_banner';
import type { AliasController } from '#/features/aliases/presentation/alias_controller';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { storeAside } from '../../domain/store_aside';
import styles from './home_alias_banner.module.css';

interface HomeAliasBannerProps {
  readonly coin: CoinType;
  readonly syncStatus: SyncStatus;
  readonly aliases: AliasController;
  readonly onRegister: () => void;
}

/** Offers an alias to a wallet that was synced once and has none, until the user declines. */
export function HomeAliasBanner({ coin, syncStatus, aliases, onRegister }: HomeAliasBannerProps) {
  const [wasSynced, setWasSynced] = useState(false);
  if (!wasSynced && syncStatus instanceof SyncedSyncStatus) {
    // Set while rendering and never reset, so a later reconnect doesn't hide the banner. The check
    // of `wasSynced` keeps this from looping.
    setWasSynced(true);
  }
  // Until `detected` is true, a missing alias may just not have been found yet.
  const isWanted = useBlocState(
    aliases,
    ({ detected, hasAlias, bannerDismissed }) => detected && !hasAlias && !bannerDismissed,
  );
  // Stays below the hooks, which have to run in every render.
  if (!chainCapabilities[coin.name].aliases || !wasSynced || !isWanted) {
    return null;
  }
  return (
    <div className={styles.banner}>
      <AliasBanner onRegister={onRegister} onDismiss={() => storeAside(aliases.dismissBanner())} />
    </div>
  );
}
