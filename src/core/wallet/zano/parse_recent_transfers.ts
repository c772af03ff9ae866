/*
 * Turns the engine's list of transfers into `WalletTransfer`s. The legs of one entry share its id,
 * confirmations, time, fee and comment, and differ in asset, amount and direction. Dust is judged
 * leg by leg but hidden entry by entry.
 */
import type { Asset } from '../../assets/asset';
import { VerifiedAssets } from '../../assets/verified_assets';
import type { JsonObject } from '../../utils/json_object';
import {
  asBigInt,
  asInt,
  asOptionalBigInt,
  firstMember,
  objectsOf,
  textOrEmpty,
} from '../engine/engine_value';
import { isDustTransfer } from '../is_dust_transfer';
import { WalletTransfer } from '../wallet_transfer';

interface TransferView {
  /** The chain's height, as far as it is known. */
  readonly tip: number;
  readonly hideDust: boolean;
}

/** Reads the answer to the request for recent transfers: one transfer for each asset that a transaction moved. */
export function parseRecentTransfers(reply: JsonObject, { tip, hideDust }: TransferView): WalletTransfer[] {
  return objectsOf(reply.transfers).flatMap((entry) => {
    const legs = readLegs(entry, tip);
    // One leg that isn't dust keeps the others, so a transaction is shown whole or not at all.
    return hideDust && legs.every(isZanoDust) ? [] : legs;
  });
}

export function isZanoDust(transfer: WalletTransfer): boolean {
  return isDustTransfer(transfer, assetWithThreshold(transfer.assetId));
}

/**
 * An empty id counts as `zano`, since a leg without `asset_id` gets one.
 */
function assetWithThreshold(assetId: string): Asset | null {
  const { zano, tdUsd } = VerifiedAssets;
  if (assetId === '' || assetId === zano.id) {
    return zano;
  }
  return assetId === tdUsd.id ? tdUsd : null;
}

function readLegs(entry: JsonObject, tip: number): WalletTransfer[] {
  const height = asInt(entry.height);
  // Height 0 stands for not yet in a block and gives 0 confirmations. The engine's time is in
  // seconds, `Date` wants milliseconds.
  const shared = {
    txId: textOrEmpty(firstMember(entry, 'txid', 'tx_hash', 'id')),
    confirmations: height > 0 ? Math.max(0, tip - height + 1) : 0,
    timestamp: new Date(asInt(entry.timestamp) * 1000),
    feeAtomic: asOptionalBigInt(entry.fee),
    comment: textOrEmpty(entry.comment),
  };
  const rows = subtransfersOf(entry);
  // An entry without rows is its own single row. With no legs at all, `every` would be true and
  // the entry would vanish as dust.
  return (rows.length > 0 ? rows : [entry]).map(
    (row) =>
      new WalletTransfer({
        ...shared,
        assetId: textOrEmpty(row.asset_id),
        amount: asBigInt(row.amount),
        incoming: flagOf(row) ?? flagOf(entry) ?? true,
      }),
  );
}

function subtransfersOf(entry: JsonObject): JsonObject[] {
  const byPaymentId = objectsOf(entry.subtransfers_by_pid).flatMap((group) => objectsOf(group.subtransfers));
  // Never both lists, or a leg told in each would be counted twice.
  return byPaymentId.length > 0 ? byPaymentId : objectsOf(entry.subtransfers);
}

function flagOf({ is_income: isIncome }: JsonObject): boolean | null {
  return typeof isIncome === 'boolean' ? isIncome : null;
}
