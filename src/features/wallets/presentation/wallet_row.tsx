/*
 * Draws a wallet as one button with the mark of its coin, its name and, if it needs recovery, a
 * line that says so. It keeps no state: the caller decides which row is active and what a tap
 * does.
 */
import type { WalletRecord } from '#/core/registry/wallet_record';
import { coinAccent } from '#/design_system/theme/coin_accent';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import { CoinMark } from './coin_mark';
import styles from './wallet_row.module.css';

interface WalletRowProps {
  readonly record: WalletRecord;
  readonly isActive: boolean;
  readonly onTap: () => void;
}

/** One wallet of a list, in the colours of its coin. */
export function WalletRow({ record, isActive, onTap }: WalletRowProps) {
  // The active row has the key `wallet_row_active` whatever its id; another one has, say,
  // `wallet_row_b`. The recovery line uses the id in both cases.
  const { id, coin, displayName, needsRecovery } = record;
  return (
    <button
      type="button"
      className={styles.row}
      style={coinAccent(coin)}
      aria-current={isActive}
      data-key={`wallet_row_${isActive ? 'active' : id}`}
      data-ripple
      onClick={onTap}
    >
      <CoinMark coin={coin} />
      <span className={styles.texts}>
        <span className={styles.name}>{displayName}</span>
        {needsRecovery && (
          <span className={styles.recovering} data-key={`wallet_row_recovering_${id}`}>
            {WalletListMessages.recovering}
          </span>
        )}
      </span>
    </button>
  );
}
