import type { WalletRecord } from '#/core/registry/wallet_record';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import styles from './wallet_badge.module.css';

/** The wallet that a swap belongs to. Swaps outlive their wallets. */
export function WalletBadge({ wallet }: { wallet: WalletRecord | null }) {
  return wallet ? (
    <span className={styles.badge}>
      <img className={styles.logo} src={coinLogo(wallet.coin)} alt="" />
      <bdi className={styles.name}>{wallet.displayName}</bdi>
    </span>
  ) : (
    <span>{SwapOrderMessages.deletedWallet}</span>
  );
}
