import type { Asset } from '../assets/asset';
import type { WalletTransfer } from './wallet_transfer';

/** Whether it is one of the tiny transfers that strangers send to get into histories. */
export function isDustTransfer(
  { amount, incoming }: Pick<WalletTransfer, 'amount' | 'incoming'>,
  asset: Asset | null,
): boolean {
  return incoming && (amount === 0n || amount < (asset?.dustAtomic ?? 0n));
}
