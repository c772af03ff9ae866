import { AssetBalance } from '../assets/asset_balance';
import { assetFromJson } from '../assets/asset_from_json';
import { JsonRecord } from '../utils/json_record';
import { type TransferPrivacy, transferPurposes, WalletTransfer } from '../wallet/wallet_transfer';

const privacies: Record<TransferPrivacy, true> = { shielded: true, transparent: true, mixed: true };

export function balanceToJson({ asset, total, unlocked }: AssetBalance) {
  return { ...asset.toJSON(), total: `${total}`, unlocked: `${unlocked}` };
}

export function balanceFromJson(json: unknown): AssetBalance {
  const record = new JsonRecord(json);
  return new AssetBalance({
    asset: assetFromJson(json),
    total: record.amount('total'),
    unlocked: record.amount('unlocked'),
  });
}

/** The comment is left out. */
export function transferToJson(transfer: WalletTransfer) {
  const { txId, assetId, amount, incoming, confirmations, timestamp, feeAtomic, privacy, purpose } = transfer;
  return {
    txId,
    assetId,
    amount: `${amount}`,
    incoming,
    confirmations,
    timestamp,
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
