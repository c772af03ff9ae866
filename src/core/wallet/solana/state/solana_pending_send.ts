import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import type { JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';
import { type SolanaStakeKind, solanaStakeKinds } from './solana_stake_kind';

/** A payment that may be on its way. */
export interface SolanaPendingSend {
  readonly signature: string;
  /** All of it, signed, in Base64. */
  readonly transaction: string;
  /** After this block the chain doesn't take it any more. */
  readonly lastValidHeight: number;
  /** Seconds since the epoch. */
  readonly sentAt: number;
  /** As entered; a stake account when it is a step of a stake, and nobody for a web page's. */
  readonly to: string;
  readonly amount: bigint;
  readonly fee: bigint;
  readonly assetId: string;
  /** Lamports that open an account. */
  readonly setup: bigint;
  readonly stakeKind: SolanaStakeKind | null;
  /** The vote account, when a stake opens. */
  readonly voter: string | null;
}

const solId = nativeAsset(CoinType.solana).id;

/** What it takes of the wallet's SOL. */
export function lamportsOut({ amount, assetId, fee, setup, stakeKind }: SolanaPendingSend): bigint {
  const spent = assetId === solId && stakeKind !== 'withdraw' ? amount : 0n;
  return spent + fee + setup;
}

export function solanaPendingSendToJson(send: SolanaPendingSend): JsonObject {
  const { amount, assetId, fee, lastValidHeight, sentAt, setup, signature, stakeKind, to, voter } = send;
  return {
    sig: signature,
    tx: send.transaction,
    valid: lastValidHeight,
    sent: sentAt,
    to,
    amount: String(amount),
    fee: String(fee),
    asset: assetId,
    ...(setup > 0n && { setup: String(setup) }),
    ...(stakeKind !== null && { stake: stakeKind }),
    ...(voter !== null && { vote: voter }),
  };
}

export function solanaPendingSendFromJson(json: unknown): SolanaPendingSend {
  const record = new JsonRecord(json);
  return {
    signature: record.text('sig'),
    transaction: record.text('tx'),
    lastValidHeight: record.integer('valid'),
    sentAt: record.integer('sent'),
    to: record.text('to'),
    amount: record.amount('amount'),
    fee: record.amount('fee'),
    assetId: record.text('asset'),
    setup: record.amountOrNull('setup') ?? 0n,
    stakeKind: record.nameOrNull('stake', solanaStakeKinds),
    voter: record.textOrNull('vote'),
  };
}
