import { coinLogo } from '#/design_system/theme/coin_pictures';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { SwapHistoryRow } from './swap_history_row';
import styles from './wallet_badge.module.css';

/** The wallet that a swap belongs to. Swaps outlive their wallets, and come from other phones. */
export function WalletBadge({ row: { entry, wallet } }: { row: SwapHistoryRow }) {
  return wallet ? (
    <span className={styles.badge}>
      <img className={styles.logo} src={coinLogo(wallet.coin)} alt="" />
      <bdi className={styles.name}>{wallet.displayName}</bdi>
    </span>
  ) : (
    <span>{entry.isOfAbsentWallet ? SwapOrderMessages.absentWallet : SwapOrderMessages.deletedWallet}</span>
  );
}
