/*
 * A button that shows the logo, name and coin of a wallet and reports a tap. Name and coin can be
 * missing independently; with neither, the logo and the chevron remain.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { ChevronRightIcon } from '#/design_system/icons/first_icons';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { UnlockMessages } from '#/l10n/unlock_messages';
import styles from './unlock_wallet_pill.module.css';

interface UnlockWalletPillProps {
  readonly walletName: string | null;
  /**
   * Null leaves out the divider along with the coin's name, but the logo is still drawn.
   */
  readonly coin: CoinType | null;
  readonly onTap: () => void;
}

/** Says which wallet will open, and leads to the others. */
export function UnlockWalletPill({ walletName, coin, onTap }: UnlockWalletPillProps) {
  // The spoken label is set only without a name, because it would otherwise replace the visible
  // text for screen readers. The logo's alt is empty since it adds nothing to that text.
  return (
    <button
      type="button"
      className={styles.pill}
      aria-label={walletName === null ? UnlockMessages.chooseWallet : undefined}
      data-key="unlock_switch_wallet"
      data-ripple
      onClick={onTap}
    >
      <img className={styles.logo} src={coinLogo(coin)} alt="" width={22} height={22} />
      {walletName !== null && <span className={styles.name}>{walletName}</span>}
      {coin && (
        <>
          <span className={styles.divider} />
          <span className={styles.coin}>{coin.displayName}</span>
        </>
      )}
      <ChevronRightIcon size={16} className={styles.chevron} />
    </button>
  );
}
