/*
 * Lays out the home from one WalletHomeState and a few facts about the session, and keeps no state
 * of its own. The coin's capabilities decide which parts can appear at all; whether the wallet is
 * opening, unread, offline or in trouble with its node then decides what these parts show and
 * allow. Taps leave through the actions object, and their results come back as new props.
 * HomeLayout places the header, the notice and the panel with the cards and recent activity.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { nativeAsset } from '#/core/assets/native_asset';
import type { NodeConnection } from '#/core/session/node_connection';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import { glideChildren } from '#/design_system/layout/glide_children';
import { AliasBanner } from '#/features/aliases/presentation/alias_banner';
import { StakingHomeCard } from '#/features/staking/presentation/staking_home_card';
import { HomeMessages } from '#/l10n/home_messages';
import { PoolMessages } from '#/l10n/pool_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import { isSyncUnderWay } from '../../domain/is_sync_under_way';
import { RecentActivitySection } from '../activity/recent_activity_section';
import { AssetCardList } from '../assets/asset_card_list';
import { HomeHeader, type HomeHeaderActions } from '../header/home_header';
import { NodeBanner } from '../offline/node_banner';
import { OfflineBanner } from '../offline/offline_banner';
import { PoolMigrationCard } from '../pools/pool_migration_card';
import { ShieldFundsCard } from '../pools/shield_funds_card';
import { RecoveryScanCard } from '../sync_details/recovery_scan_card';
import type { WalletHomeState } from '../wallet_home_state';
import { HomeLayout } from './home_layout';
import { homeTotal, stakedDollars } from './home_total';
import styles from './home_view.module.css';

/**
 * One object serves both the header and the page. HomeView passes on methods such as refresh and
 * shield detached from it, so an implementation must not rely on `this`.
 */
export interface HomeActions extends HomeHeaderActions {
  /**
   * Returns a promise because the layout's pull to refresh expects one.
   */
  refresh(): Promise<void>;
  retryConnection(): void;
  shield(): void;
  /** "Later" */
  snoozeShield(): void;
  runMigrationStep(): void;
  manageAssets(): void;
  /**
   * Takes the place of manageAssets above the asset cards on a chain that has shielded pools but
   * not several assets.
   */
  viewPools(): void;
  openStaking(): void;
  claimAlias(): void;
  /** No more offers of one. */
  declineAlias(): void;
  /**
   * Reachable only on a chain with several assets, and not while the wallet opens.
   */
  reorderAssets(order: readonly string[]): void;
  /**
   * Called when the drag of an asset card starts, before there is a new order.
   */
  liftAsset(): void;
  viewActivity(): void;
  openActivity(item: ActivityItem): void;
}

interface HomeViewProps {
  readonly home: WalletHomeState;
  readonly walletName: string | null;
  /** "@alice"; empty when the wallet has no alias. */
  readonly aliasHandle: string;
  /**
   * Not enough by itself: the banner also needs a chain with aliases and a wallet that has been
   * read.
   */
  readonly offersAlias: boolean;
  /** It still opens: these are its last figures. */
  readonly isOpening?: boolean;
  /** What was tapped meanwhile, and is done as soon as it can be. */
  readonly awaited?: keyof HomeActions;
  /** The wallet reads its history for the first time since it was restored. */
  readonly isRestoring: boolean;
  /** Nothing of this home was drawn before. */
  readonly isFirstFrame: boolean;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  /** When it last had all that the chain knew. Null: never yet. */
  readonly lastSyncedAt: Date | null;
  /** Null while the device is online. */
  readonly offline: { readonly isRetrying: boolean } | null;
  /** Null while the wallet has no node to speak of. */
  readonly connection: NodeConnection | null;
  readonly actions: HomeActions;
}

/** The home of the open wallet: what it holds, what there is to do about it, and what happened last. */
export function HomeView({
  home,
  walletName,
  aliasHandle,
  offersAlias,
  isOpening = false,
  awaited,
  isRestoring,
  isFirstFrame,
  hidden,
  lastSyncedAt,
  offline,
  connection,
  actions,
}: HomeViewProps) {
  // Without a connection this is undefined compared with a text, so false. Together with an unread
  // wallet it marks recent activity as unavailable, since there is neither a stored history nor a
  // node to get one from.
  const isUnreachable = connection?.state === 'unreachable';
  // Can hold only when there is a connection, so NodeBanner never gets null. Being offline comes
  // first: then the offline banner takes the one place for a notice, whatever the node's state.
  const isTroubled = isUnreachable || connection?.state === 'behind';
  // While the wallet is unread its zeros are not real figures. So the header shows an unknown
  // amount instead of $0.00, the alias offer waits, and recent activity counts as still being
  // sought.
  const { coin, isUnread, migration, poolActionBusy, syncDisplayProgress, syncEta, syncStatus } = home;
  // With several assets the list can be managed and reordered. With shielded pools its button
  // carries the pools' title, and it opens the pools unless the chain also has several assets, as
  // multiAsset is tested first. With neither there is no such button.
  const { aliases: hasAliases, multiAsset, shieldedPools } = chainCapabilities[coin.name];
  // While the wallet opens, the page can't be pulled, the shield and migration cards are busy and
  // the assets can't be reordered, so old figures are shown but not acted on. The staking card
  // depends on null and not on the amount: a stake of 0n still shows it. The recovery card needs
  // both a restore and a sync under way, and goes as soon as either ends.
  return (
    <HomeLayout
      onRefresh={isOpening ? undefined : actions.refresh}
      header={
        <HomeHeader
          coin={coin}
          awaited={awaited}
          offline={offline !== null}
          hidden={hidden}
          total={isUnread ? HomeMessages.unknownAmount : homeTotal(home)}
          lockedBalance={home.lockedBalance}
          sync={{
            walletName,
            aliasHandle,
            status: syncStatus,
            connection: connection?.state ?? null,
            displayProgress: syncDisplayProgress,
            eta: syncEta,
            overrideLabel: isOpening ? WalletMessages.opening : undefined,
            startBusy: isFirstFrame,
          }}
          actions={actions}
        />
      }
      notice={
        offline ? (
          <OfflineBanner
            lastSyncedAt={lastSyncedAt}
            isUnread={isUnread}
            retrying={offline.isRetrying}
            onRetry={actions.retryConnection}
          />
        ) : (
          isTroubled && (
            <NodeBanner
              connection={connection}
              lastSyncedAt={lastSyncedAt}
              onDetails={actions.openSyncDetails}
            />
          )
        )
      }
    >
      <div ref={glideChildren} className={styles.holdings}>
        {isRestoring && isSyncUnderWay(syncStatus) && (
          <RecoveryScanCard sync={home} onTap={actions.openSyncDetails} />
        )}
        {home.offersShield && (
          <ShieldFundsCard
            coin={coin}
            amount={home.unshieldedBalance}
            hideAmounts={hidden}
            busy={isOpening || poolActionBusy}
            onShield={actions.shield}
            onLater={actions.snoozeShield}
          />
        )}
        {home.offersMigration && (
          <PoolMigrationCard
            status={migration ?? PoolMigrationStatus.none}
            busy={isOpening || poolActionBusy}
            onStep={actions.runMigrationStep}
          />
        )}
        <AssetCardList
          balances={home.whitelistedAssets}
          prices={home.usdPrices}
          hidden={hidden}
          isUnread={isUnread}
          onManage={multiAsset ? actions.manageAssets : shieldedPools ? actions.viewPools : undefined}
          manageLabel={shieldedPools ? PoolMessages.poolBreakdownTitle : undefined}
          onReorder={multiAsset && !isOpening ? actions.reorderAssets : undefined}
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
      {hasAliases && offersAlias && !isUnread && (
        <div className={styles.offer}>
          <AliasBanner onRegister={actions.claimAlias} onDismiss={actions.declineAlias} />
        </div>
      )}
      <RecentActivitySection
        transfers={home.recentTransfers}
        sought={home.recentTransfersSought || isUnread}
        unavailable={home.recentTransfersUnavailable || (isUnread && isUnreachable)}
        offline={offline !== null}
        hidden={hidden}
        actions={{ viewAll: actions.viewActivity, open: actions.openActivity }}
      />
    </HomeLayout>
  );
}
