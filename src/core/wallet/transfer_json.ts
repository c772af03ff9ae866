import type { JsonObject } from '../utils/json_object';
import { JsonRecord } from '../utils/json_record';
import { type TransferPrivacy, transferPurposes, WalletTransfer } from './wallet_transfer';

const privacies: Record<TransferPrivacy, true> = { shielded: true, transparent: true, mixed: true };

/** The comment is left out. */
export function transferToJson(transfer: WalletTransfer): JsonObject {
  const { txId, assetId, amount, incoming, confirmations, timestamp, feeAtomic, privacy, purpose } = transfer;
  return {
    txId,
    assetId,
    amount: `${amount}`,
    incoming,
    confirmations,
    timestamp: timestamp.toISOString(),
    ...(feeAtomic !== null && { feeAtomic: `${feeAtomic}` }),
    ...(privacy !== null && { privacy }),
    ...(purpose !== null && { purpose }),
  };
}

export function transferFromJson(json: unknown): WalletTransfer {
  const record = new JsonRecord(json);
  return new WalletTransfer({
    txId: record.text('txId'),
    assetId: record.text('assetId'),
    amount: record.amount('amount'),
    incoming: record.flag('incoming'),
    confirmations: record.integer('confirmations'),
    timestamp: record.time('timestamp'),
    feeAtomic: record.amountOrNull('feeAtomic'),
    privacy: record.nameOrNull('privacy', privacies),
    purpose: record.nameOrNull('purpose', transferPurposes),
  });
}
