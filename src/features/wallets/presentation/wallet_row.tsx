import type { CoinType } from '#/core/wallet/coin_type';
import { coinAccent } from '#/design_system/theme/coin_accent';
import { CoinMark } from '#/features/onboarding/presentation/coin_mark';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import styles from './wallet_row.module.css';

interface WalletRowProps {
  readonly id: string;
  readonly coin: CoinType;
  readonly displayName: string;
  readonly isActive: boolean;
  /** Its history has still to be recovered. */
  readonly isRecovering: boolean;
  readonly onTap: () => void;
}

/** One wallet of a list, in the colours of its coin. */
export function WalletRow({ id, coin, displayName, isActive, isRecovering, onTap }: WalletRowProps) {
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
        {isRecovering && (
          <span className={styles.recovering} data-key={`wallet_row_recovering_${id}`}>
            {WalletListMessages.recovering}
          </span>
        )}
      </span>
    </button>
  );
}
