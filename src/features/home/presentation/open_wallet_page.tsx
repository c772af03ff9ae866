/*
 * Draws the screen of the open wallet: its name and sync status, then its balance, links and
 * address. ActiveSessionScope chooses between a view with the live wallet and a plain frame for
 * one that is still opening, and both draw through Frame, so logo and title look the same in
 * either case. The live view starts an OpenWallet and redraws from its state; balance and address
 * join the page as they become known.
 */
import type { ReactNode } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  NotConnectedSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import { FullAddress } from '#/design_system/address/full_address';
import { AmountText } from '#/design_system/figures/amount_text';
import { GlassCard } from '#/design_system/surfaces/glass_card';
import { LockBackdrop } from '#/design_system/surfaces/lock_backdrop';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { ActiveSessionScope } from '#/features/shell/presentation/active_session_scope';
import { HomeMessages } from '#/l10n/home_messages';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { HomeLinks } from './home_links';
import { OpenWallet } from './open_wallet';
import styles from './open_wallet_page.module.css';

/** Shows the essentials of the open wallet, until there is more to show. */
export default function OpenWalletPage() {
  // The wallet is read inside the builder, at the time the scope calls it, and not once for the
  // page. While the manager has no wallet the builder draws nothing.
  const session = sl.get(walletSessionManagerToken);
  return (
    <ActiveSessionScope
      builder={(walletId) => session.wallet && <OpenWalletView walletId={walletId} wallet={session.wallet} />}
      pendingBuilder={({ walletId, coin }) => (
        <Frame walletId={walletId} coin={coin} status={HomeMessages.openingWallet} />
      )}
    />
  );
}

function OpenWalletView({ walletId, wallet }: { walletId: string; wallet: WalletBase }) {
  const router = useRouter();
  // Nothing waits for start(): it catches and logs a sync that fails to start, and what it learns
  // arrives through the state below.
  const openWallet = useBloc(
    () => new OpenWallet(wallet),
    (openWallet) => void openWallet.start(),
  );
  // Selects the whole state, since each of its three fields is drawn here.
  const { address, balance, sync } = useBlocState(openWallet, (state) => state);
  const { coin } = wallet;
  // Balance and address are compared with null instead of tested for truth: a balance of 0n is a
  // known figure and has to be shown.
  return (
    <Frame walletId={walletId} coin={coin} status={statusText(sync)}>
      {balance !== null && (
        <p className={styles.balance} data-key="home_balance">
          <AmountText
            amount={balance}
            asset={coin}
            suffix={` ${coin.ticker}`}
            autoShrink
            className="headline-large"
          />
        </p>
      )}
      <HomeLinks onOpen={(location) => void router.push(location)} />
      {address !== null && (
        <GlassCard>
          <h2 className={styles.label}>{HomeMessages.address}</h2>
          <FullAddress address={address} selectable className={styles.address} viewKey="home_address" />
        </GlassCard>
      )}
      <button
        type="button"
        className={styles.more}
        data-key="home_view_seed"
        onClick={() => void router.push('/settings/view-seed')}
      >
        {HomeMessages.recoveryPhrase}
      </button>
    </Frame>
  );
}

interface FrameProps {
  readonly walletId: string;
  readonly coin: CoinType;
  readonly status: string;
  readonly children?: ReactNode;
}

/**
 * The title is the name the registry keeps for this wallet id, or the coin's name when the
 * registry has no such entry or no name in it. The pending view passes no children, so logo, title
 * and status stand alone.
 */
function Frame({ walletId, coin, status, children }: FrameProps) {
  return (
    <LockBackdrop bloomAlignment={{ x: 0, y: -0.75 }}>
      <main className={styles.page}>
        <img className={styles.logo} src={coinLogo(coin)} alt="" width={64} height={64} />
        <h1 className="title-large" data-key="home_wallet_name">
          {sl.get(walletRegistryToken).byId(walletId)?.displayName ?? coin.displayName}
        </h1>
        <p className={styles.status} data-key="home_sync_status">
          {status}
        </p>
        {children}
      </main>
    </LockBackdrop>
  );
}

/**
 * The classes with a fixed text are tested first. A status that matches none of them is taken to
 * be progressing and is shown by its percentage.
 */
function statusText(status: SyncStatus): string {
  if (status instanceof SyncedSyncStatus) {
    return HomeMessages.synced;
  }
  if (status instanceof FailedSyncStatus) {
    return HomeMessages.syncFailed;
  }
  if (status instanceof NotConnectedSyncStatus) {
    return HomeMessages.notConnected;
  }
  // Progress is a fraction of one, rounded down and capped: 0.427 gives 42, and both 0.999 and 1
  // give 99. So 100 is never shown before the status itself says that the wallet is synced.
  return status instanceof ConnectingSyncStatus
    ? HomeMessages.connecting
    : HomeMessages.syncSyncingPercent(Math.min(99, Math.floor(status.progress * 100)));
}
