import type { ReactNode } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { nativeAsset } from '#/core/assets/native_asset';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import { StakingHomeCard } from '#/features/staking/presentation/staking_home_card';
import { PoolMessages } from '#/l10n/pool_messages';
import { isSyncUnderWay } from '../../domain/is_sync_under_way';
import { RecentActivitySection } from '../activity/recent_activity_section';
import { AssetCardList } from '../assets/asset_card_list';
import { HomeHeader, type HomeHeaderActions } from '../header/home_header';
import { OfflineBanner } from '../offline/offline_banner';
import { PoolMigrationCard } from '../pools/pool_migration_card';
import { ShieldFundsCard } from '../pools/shield_funds_card';
import { RecoveryScanCard } from '../sync_details/recovery_scan_card';
import type { WalletHomeState } from '../wallet_home_state';
import { HomeLayout } from './home_layout';
import { homeTotal, stakedDollars } from './home_total';
import styles from './home_view.module.css';

export interface HomeActions extends HomeHeaderActions {
  refresh(): Promise<void>;
  retryConnection(): void;
  shield(): void;
  /** "Later" */
  snoozeShield(): void;
  runMigrationStep(): void;
  manageAssets(): void;
  viewPools(): void;
  openStaking(): void;
  reorderAssets(order: readonly string[]): void;
  liftAsset(): void;
  viewActivity(): void;
  openActivity(item: ActivityItem): void;
}

interface HomeViewProps {
  readonly home: WalletHomeState;
  readonly walletName: string | null;
  /** "@alice"; empty when the wallet has no alias. */
  readonly aliasHandle: string;
  /** The wallet reads its history for the first time since it was restored. */
  readonly isRestoring: boolean;
  /** Nothing of this home was drawn before. */
  readonly isFirstFrame: boolean;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  /** Null while the device is online. */
  readonly offline: { readonly lastSyncedAt: Date | null; readonly isRetrying: boolean } | null;
  /** Stands above the activity. */
  readonly aliasBanner: ReactNode;
  readonly actions: HomeActions;
}

/** The home of the open wallet: what it holds, what there is to do about it, and what happened last. */
export function HomeView({
  home,
  walletName,
  aliasHandle,
  isRestoring,
  isFirstFrame,
  hidden,
  offline,
  aliasBanner,
  actions,
}: HomeViewProps) {
  const { coin, migration, poolActionBusy, syncDisplayProgress, syncEta, syncStatus } = home;
  const { multiAsset, shieldedPools } = chainCapabilities[coin.name];
  return (
    <HomeLayout
      onRefresh={actions.refresh}
      header={
        <HomeHeader
          coin={coin}
          interactive
          offline={offline !== null}
          hidden={hidden}
          total={homeTotal(home)}
          lockedBalance={home.lockedBalance}
          sync={{
            walletName,
            aliasHandle,
            status: syncStatus,
            displayProgress: syncDisplayProgress,
            eta: syncEta,
            startBusy: isFirstFrame,
          }}
          actions={actions}
        />
      }
    >
      <div className={styles.holdings}>
        {offline && (
          <OfflineBanner
            lastSyncedAt={offline.lastSyncedAt}
            retrying={offline.isRetrying}
            onRetry={actions.retryConnection}
          />
        )}
        {isRestoring && isSyncUnderWay(syncStatus) && (
          <RecoveryScanCard sync={home} onTap={actions.openSyncDetails} />
        )}
        {home.offersShield && (
          <ShieldFundsCard
            coin={coin}
            amount={home.unshieldedBalance}
            hideAmounts={hidden}
            busy={poolActionBusy}
            onShield={actions.shield}
            onLater={actions.snoozeShield}
          />
        )}
        {home.offersMigration && (
          <PoolMigrationCard
            status={migration ?? PoolMigrationStatus.none}
            busy={poolActionBusy}
            onStep={actions.runMigrationStep}
          />
        )}
        <AssetCardList
          balances={home.whitelistedAssets}
          prices={home.usdPrices}
          hidden={hidden}
          onManage={multiAsset ? actions.manageAssets : shieldedPools ? actions.viewPools : undefined}
          manageLabel={shieldedPools ? PoolMessages.poolBreakdownTitle : undefined}
          onReorder={multiAsset ? actions.reorderAssets : undefined}
          onDragStart={actions.liftAsset}
        />
        {home.stakedBalance !== null && (
          <StakingHomeCard
            asset={nativeAsset(coin)}
            staked={home.stakedBalance}
            fiatText={stakedDollars(home)}
            hideAmounts={hidden}
            onTap={actions.openStaking}
          />
        )}
      </div>
      {aliasBanner}
      <RecentActivitySection
        transfers={home.recentTransfers}
        unavailable={home.recentTransfersUnavailable}
        offline={offline !== null}
        hidden={hidden}
        actions={{ viewAll: actions.viewActivity, open: actions.openActivity }}
      />
    </HomeLayout>
  );
}
