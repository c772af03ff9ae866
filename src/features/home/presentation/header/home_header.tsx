/*
 * Puts together the top of the home: a bar with the coin, the connection state and the buttons,
 * then the total, the locked part and the action pills. It keeps no state; values come in as props
 * and taps go out through the actions. An optional action that is missing has no button at all,
 * while one that needs the network stays in sight when offline but loses its handler, which
 * disables it and brings up the reason.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import {
  ArrowDownIcon,
  ArrowUpIcon,
  ScannerIcon,
  SettingsIcon,
  SwapHorizontalIcon,
  WalletConnectIcon,
} from '#/design_system/icons/icons';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { HeroSurface } from '#/design_system/theme/hero_surface';
import { HomeMessages } from '#/l10n/home_messages';
import { LockedBalanceBadge } from '../locked_balance/locked_balance_badge';
import { OfflineStatusPill } from '../offline/offline_status_pill';
import { ActionPill } from './action_pill';
import { HeaderButton } from './header_button';
import styles from './home_header.module.css';
import { SyncChip, type SyncChipProps } from './sync_chip';
import { TotalBalance } from './total_balance';

/**
 * The functions are handed to the buttons detached from this object, so they must not rely on
 * "this". The pills pass them straight to onClick, so they are called with the click event even
 * though they declare no parameter.
 */
export interface HomeHeaderActions {
  toggleHidden(): void;
  send(): void;
  receive(): void;
  scan(): void;
  openSettings(): void;
  openSyncDetails(): void;
  openLockedBalance(): void;
  /** Left out where nothing is swapped. */
  swap?(): void;
  /** Left out where no dApp can connect. */
  openDapps?(): void;
}

interface HomeHeaderProps {
  /**
   * Gives only the logo and its alternative text here. Whether swap and dApps show depends on the
   * actions, not on the coin.
   */
  readonly coin: CoinType;
  /** What was tapped before the wallet was open. */
  readonly awaited?: string;
  /**
   * Disables send and swap and puts the offline pill in place of the sync chip. Receive, scan,
   * settings and dApps go on working.
   */
  readonly offline: boolean;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  /** In dollars; null while it can't be known. */
  readonly total: string | null;
  /**
   * Null draws no badge, but the element around it stays in the layout.
   */
  readonly lockedBalance: LockedBalanceSummary | null;
  /**
   * The header itself adds onTap, from openSyncDetails.
   */
  readonly sync: Omit<SyncChipProps, 'onTap'>;
  readonly actions: HomeHeaderActions;
}

/** The coloured top of the home. Its lower edge leaves room for the panel that overlaps it. */
export function HomeHeader({
  coin,
  awaited,
  offline,
  hidden,
  total,
  lockedBalance,
  sync,
  actions,
}: HomeHeaderProps) {
  // ActionPill takes a missing handler to mean disabled, so a new action that needs the network
  // only has to be wrapped in this and given the hint.
  const whenOnline = (action: () => void) => (offline ? undefined : action);
  const connectionHint = offline ? HomeMessages.needsConnection : undefined;
  // Each of the two draws its control only if present. With openDapps there is also a
  // counterweight on the left, to balance the additional button on the right.
  const { swap, openDapps } = actions;
  // The awaited name is a plain string, compared with 'send', 'receive', 'swap' and 'scan'. Any
  // other value compiles too, but shows no spinner.
  return (
    <HeroSurface className={styles.header}>
      <div className={styles.bar}>
        <span className={styles.coin} data-key="home_header_menu">
          <img src={coinLogo(coin)} alt={coin.displayName} />
        </span>
        {openDapps && <span className={styles.counterweight} />}
        <div className={styles.status}>
          {offline ? <OfflineStatusPill /> : <SyncChip {...sync} onTap={actions.openSyncDetails} />}
        </div>
        {openDapps && (
          <HeaderButton
            label={HomeMessages.connectedDapps}
            icon={WalletConnectIcon}
            onTap={openDapps}
            viewKey="home_header_walletconnect"
          />
        )}
        <HeaderButton
          label={HomeMessages.settings}
          icon={SettingsIcon}
          onTap={actions.openSettings}
          viewKey="home_header_settings"
        />
      </div>
      <TotalBalance total={total} hidden={hidden} onToggle={actions.toggleHidden} />
      <div className={styles.locked}>
        {lockedBalance && (
          <LockedBalanceBadge
            summary={lockedBalance}
            hideAmounts={hidden}
            onTap={actions.openLockedBalance}
          />
        )}
      </div>
      <div className={styles.actions}>
        <ActionPill
          label={HomeMessages.send}
          icon={ArrowUpIcon}
          onTap={whenOnline(actions.send)}
          hint={connectionHint}
          isAwaited={awaited === 'send'}
          viewKey="home_send"
        />
        <ActionPill
          label={HomeMessages.receive}
          icon={ArrowDownIcon}
          onTap={actions.receive}
          isAwaited={awaited === 'receive'}
          viewKey="home_receive"
        />
        {swap && (
          <ActionPill
            label={HomeMessages.swap}
            icon={SwapHorizontalIcon}
            onTap={whenOnline(swap)}
            hint={connectionHint}
            isAwaited={awaited === 'swap'}
            viewKey="home_swap"
          />
        )}
        <ActionPill
          label={HomeMessages.scan}
          icon={ScannerIcon}
          onTap={actions.scan}
          isAwaited={awaited === 'scan'}
          viewKey="home_scan"
        />
      </div>
    </HeroSurface>
  );
}
