/*
 * Lays out the screen from its props alone and keeps no state. Choices go back to the caller: a
 * tapped tile hands over its coin through onChainTap, the button below the grid calls onRestore.
 * Data attributes on the column tell the stylesheet whether there is a header and whether the page
 * sits in the shell.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { RestoreIcon } from '#/design_system/icons/icons';
import { LockBackdrop } from '#/design_system/surfaces/lock_backdrop';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { TrustChip } from '#/features/wallets/presentation/trust_chip';
import { NetworkMessages } from '#/l10n/network_messages';
import { NetworkGrid } from './network_grid';
import { NetworkTile } from './network_tile';
import styles from './welcome.module.css';

interface WelcomeProps {
  /**
   * One tile for each entry, in this order. The coin's name is the React key, so no coin may be
   * listed twice.
   */
  readonly order: readonly CoinType[];
  /**
   * Changes only the wording of the button: onRestore is called either way, so the caller has to
   * tell resuming from starting.
   */
  readonly canResumeRestore: boolean;
  /** The tab bar floats over the lower edge. */
  readonly isInShell: boolean;
  /**
   * Left out, no header is drawn and data-has-header is false.
   */
  readonly onBack?: () => void;
  readonly onChainTap: (coin: CoinType) => void;
  readonly onRestore: () => void;
}

/**
 * Kept outside the component, so that each render passes the same object.
 */
const bloomAlignment = { x: 0, y: -0.75 };

/** What someone without a wallet sees: the whole road begins with one tap. */
export function Welcome({ order, canResumeRestore, isInShell, onBack, onChainTap, onRestore }: WelcomeProps) {
  return (
    <LockBackdrop bloomAlignment={bloomAlignment}>
      <main className={styles.column} data-has-header={onBack !== undefined} data-in-shell={isInShell}>
        {onBack && (
          <div className={styles.header}>
            <PushScreenHeader title="" onBack={onBack} />
          </div>
        )}
        <img className={styles.logo} src={coinLogo(null)} alt="" />
        <h1 className={styles.title} tabIndex={-1} data-takes-focus>
          {NetworkMessages.welcomeTitle}
        </h1>
        <p className={styles.body}>{NetworkMessages.welcomeBody}</p>
        <div className={styles.networks}>
          <NetworkGrid>
            {order.map((coin) => (
              <NetworkTile key={coin.name} coin={coin} onTap={() => onChainTap(coin)} />
            ))}
          </NetworkGrid>
        </div>
        <button
          type="button"
          className={styles.restore}
          data-key="welcome_restore_backup"
          data-ripple
          onClick={onRestore}
        >
          <RestoreIcon size={18} />
          {canResumeRestore ? NetworkMessages.continueRestore : NetworkMessages.restoreBackup}
        </button>
        <div className={styles.trust}>
          <TrustChip label={NetworkMessages.keysOnDevice} />
        </div>
      </main>
    </LockBackdrop>
  );
}
