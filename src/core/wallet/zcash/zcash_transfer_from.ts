import type { ZcashEngineTransaction, ZcashPool } from '#/platform/engines/zcash_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { type TransferPrivacy, type TransferPurpose, WalletTransfer } from '../wallet_transfer';
import type { ZcashSpendBreakdown } from './spend_breakdown';

interface TransferSource {
  readonly record: ZcashEngineTransaction;
  /** Null when the engine doesn't know where its money went. */
  readonly breakdown: ZcashSpendBreakdown | null;
  /** How far the wallet sees the chain. */
  readonly tipHeight: number;
  readonly now: Date;
}

export const zcashAssetId = nativeAsset(CoinType.zcash).id;

/** One row of the activity. */
export function zcashTransferFrom({ breakdown, now, record, tipHeight }: TransferSource): WalletTransfer {
  const { height, isPoolMigration, memo, time, txid, value } = record;
  const incoming = value >= 0n;
  const fee = incoming ? null : (breakdown?.fee ?? null);
  // Without its fee and change when both are known, else all that left.
  const amount = incoming ? value : fee === null ? -value : (breakdown?.paidOut ?? -value);
  return new WalletTransfer({
    txId: txid,
    assetId: zcashAssetId,
    amount,
    incoming,
    confirmations: height < 1 || height > tipHeight ? 0 : tipHeight - height + 1,
    timestamp: time > 0 ? new Date(time * 1000) : now,
    feeAtomic: fee,
    comment: isPoolMigration ? 'Pool migration (ZIP 318)' : memo,
    privacy: isPoolMigration ? 'shielded' : transferPrivacy(breakdown, incoming),
    purpose: isPoolMigration ? 'poolMigration' : incoming ? null : spendPurpose(breakdown, amount),
  });
}

export function zcashPrivacyOfPools(pools: ReadonlySet<ZcashPool>): TransferPrivacy | null {
  if (pools.size === 0) {
    return null;
  }
  if (!pools.has(0)) {
    return 'shielded';
  }
  return pools.size === 1 ? 'transparent' : 'mixed';
}

function transferPrivacy(breakdown: ZcashSpendBreakdown | null, incoming: boolean): TransferPrivacy | null {
  if (!breakdown) {
    return null;
  }
  const { notePools, outputPools, spendPools } = breakdown;
  return zcashPrivacyOfPools(incoming ? notePools : new Set([...spendPools, ...outputPools, ...notePools]));
}

function spendPurpose(breakdown: ZcashSpendBreakdown | null, amount: bigint): TransferPurpose | null {
  if (breakdown && isShield(breakdown)) {
    return 'shield';
  }
  return amount === 0n ? 'selfTransfer' : null;
}

function isShield({ notePools, paidOut, spendPools }: ZcashSpendBreakdown): boolean {
  const isOpenlySpent = spendPools.size === 1 && spendPools.has(0);
  return paidOut === 0n && isOpenlySpent && notePools.size > 0 && !notePools.has(0);
}
