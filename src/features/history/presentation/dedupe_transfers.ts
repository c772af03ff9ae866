import type { WalletTransfer } from '#/core/wallet/wallet_transfer';

/** Long lists ask for the same ones again and again. */
const keys = new WeakMap<WalletTransfer, string>();

/** Tells the legs of a transaction apart, and stays the same while it confirms. */
export function transferKey(transfer: WalletTransfer): string {
  const known = keys.get(transfer);
  if (known !== undefined) {
    return known;
  }
  const { txId, assetId, incoming, amount } = transfer;
  const key = `${txId}|${assetId}|${incoming}|${amount}`;
  keys.set(transfer, key);
  return key;
}

/** Keeps the first of equal transfers in its place. A fee that only a later one knows goes to it. */
export function dedupeTransfers(transfers: readonly WalletTransfer[]): readonly WalletTransfer[] {
  const kept = new Map<string, WalletTransfer>();
  for (const transfer of transfers) {
    const key = transferKey(transfer);
    const first = kept.get(key);
    if (!first) {
      kept.set(key, transfer);
    } else if (first.feeAtomic === null && transfer.feeAtomic !== null) {
      kept.set(key, first.copyWith({ feeAtomic: transfer.feeAtomic }));
    }
  }
  return [...kept.values()];
}
