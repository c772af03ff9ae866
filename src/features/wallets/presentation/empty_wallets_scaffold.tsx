/*
 * Lays out the page for a coin without wallets: an app bar with a way back, a message in the free
 * space, and two buttons below it. It holds no state and starts nothing itself; each tap goes
 * straight to the caller's callback.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { AddIcon, RefreshIcon } from '#/design_system/icons/icons';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { LockBackdrop } from '#/design_system/surfaces/lock_backdrop';
import { AppTheme } from '#/design_system/theme/app_theme';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import { DesignActionButton } from './design_action_button';
import styles from './empty_wallets_scaffold.module.css';
import { WalletsAppBar } from './wallets_app_bar';
import { WalletsEmptyState } from './wallets_empty_state';

/**
 * The caller decides what going back, restoring and creating mean.
 */
interface EmptyWalletsScaffoldProps {
  readonly coin: CoinType;
  readonly onBack: () => void;
  readonly onRestore: () => void;
  readonly onCreate: () => void;
}

/** Takes the place of a coin's wallets while there are none. */
export function EmptyWalletsScaffold({ coin, onBack, onRestore, onCreate }: EmptyWalletsScaffoldProps) {
  // The theme is outermost so that the app bar, the backdrop and the buttons all lie within the
  // coin's colours. Restore leaves out `isPrimary` and falls back to the secondary look, which
  // makes create the one that stands out.
  return (
    <AppTheme coin={coin}>
      <GlassScaffold appBar={<WalletsAppBar onBack={onBack} />}>
        <LockBackdrop bloomAlignment={{ x: 0, y: -0.12 }}>
          <div className={styles.page}>
            <div className={styles.free}>
              <WalletsEmptyState coin={coin} />
            </div>
            <div className={styles.buttons} data-lower-bar>
              <DesignActionButton
                label={WalletListMessages.restoreWallet}
                icon={<RefreshIcon size={20} />}
                viewKey="wallets_restore"
                onTap={onRestore}
              />
              <DesignActionButton
                label={WalletListMessages.createWallet}
                icon={<AddIcon size={20} />}
                isPrimary
                viewKey="wallets_create"
                onTap={onCreate}
              />
            </div>
          </div>
        </LockBackdrop>
      </GlassScaffold>
    </AppTheme>
  );
}
