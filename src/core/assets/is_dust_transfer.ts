import type { WalletTransfer } from '../wallet/wallet_transfer';
import type { Asset } from './asset';

/** Whether it is one of the tiny transfers that strangers send to get into histories. */
export function isDustTransfer({ incoming, amount }: WalletTransfer, asset: Asset | null): boolean {
  return incoming && (amount === 0n || amount < (asset?.dustAtomic ?? 0n));
}
