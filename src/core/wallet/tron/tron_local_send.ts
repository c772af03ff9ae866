import type { JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { type TransferPurpose, transferPurposes } from '../wallet_transfer';
import type { TronReceipt } from './tron_receipt';

/** Something that this wallet signed and the history doesn't list yet. */
export interface TronLocalSend {
  readonly txId: string;
  /** What the user asked for, as long as no node has said that it took it. Null afterwards. */
  readonly unansweredKey: string | null;
  readonly assetId: string;
  readonly amount: bigint;
  readonly purpose: TransferPurpose | null;
  readonly quotedFeeSun: bigint;
  readonly expiresAtMs: number;
  /** By the wall clock. */
  readonly createdAt: number;
  readonly isToSelf: boolean;
  /** Null until it is mined. */
  readonly receipt: TronReceipt | null;
}

/** The receipt is left out: a node tells it again. */
export function tronLocalSendToJson({
  amount,
  createdAt,
  quotedFeeSun,
  receipt,
  ...send
}: TronLocalSend): JsonObject {
  return {
    ...send,
    amount: `${amount}`,
    quotedFeeSun: `${quotedFeeSun}`,
    createdAt: Math.floor(createdAt),
  };
}

export function tronLocalSendFromJson(json: unknown): TronLocalSend {
  const record = new JsonRecord(json);
  return {
    txId: record.text('txId'),
    unansweredKey: record.textOrNull('unansweredKey'),
    assetId: record.text('assetId'),
    amount: record.amount('amount'),
    purpose: record.nameOrNull('purpose', transferPurposes),
    quotedFeeSun: record.amount('quotedFeeSun'),
    expiresAtMs: record.integer('expiresAtMs'),
    createdAt: record.integer('createdAt'),
    isToSelf: record.flag('isToSelf'),
    receipt: null,
  };
}
