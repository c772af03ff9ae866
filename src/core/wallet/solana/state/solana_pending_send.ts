import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import type { JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';
import { orderOf, type PaymentUnderWay, recordedFates } from '../../payments/payment_under_way';
import { type SolanaStakeKind, solanaStakeKinds } from './solana_stake_kind';

/** A payment that may be on its way. Its id is its signature. */
export interface SolanaPendingSend extends PaymentUnderWay {
  /** All of it, signed, in Base64. */
  readonly transaction: string;
  /** After this block the chain doesn't take it any more. */
  readonly lastValidHeight: number;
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

/** What it takes of the wallet's SOL. Below 0 when it has brought more back. */
export function lamportsOut(send: SolanaPendingSend): bigint {
  const { amount, assetId, fate, fee, landedAt, setup, stakeKind } = send;
  if (fate === 'failed') {
    return landedAt === null ? 0n : fee;
  }
  const withdrawn = landedAt === null ? 0n : -amount;
  const spent = assetId === solId ? (stakeKind === 'withdraw' ? withdrawn : amount) : 0n;
  return spent + fee + setup;
}

export function solanaPendingSendToJson(send: SolanaPendingSend): JsonObject {
  const { amount, assetId, fate, fee, isBeingRead, isUnclear, landedAt, lastValidHeight, order } = send;
  const { sentAt, setup, stakeKind, to, txId, until, voter } = send;
  return {
    sig: txId,
    tx: send.transaction,
    valid: lastValidHeight,
    sent: Math.floor(sentAt / 1_000),
    to,
    amount: String(amount),
    fee: String(fee),
    asset: assetId,
    ...(setup > 0n && { setup: String(setup) }),
    ...(stakeKind !== null && { stake: stakeKind }),
    ...(voter !== null && { vote: voter }),
    ...(order !== '' && { order }),
    ...(fate !== 'open' && { fate }),
    ...(landedAt !== null && { slot: landedAt }),
    ...(!isUnclear && !isBeingRead && { clear: true }),
    ...(until !== undefined && { until }),
  };
}

export function solanaPendingSendFromJson(json: unknown): SolanaPendingSend {
  const record = new JsonRecord(json);
  const [amount, assetId, to] = [record.amount('amount'), record.text('asset'), record.text('to')];
  const stakeKind = record.nameOrNull('stake', solanaStakeKinds);
  // Earlier versions left it out.
  const order = to === '' || stakeKind ? '' : orderOf({ amount, asset: { id: assetId }, destination: to });
  return {
    txId: record.text('sig'),
    transaction: record.text('tx'),
    lastValidHeight: record.integer('valid'),
    sentAt: record.integer('sent') * 1_000,
    to,
    amount,
    fee: record.amount('fee'),
    assetId,
    setup: record.amountOrNull('setup') ?? 0n,
    stakeKind,
    voter: record.textOrNull('vote'),
    order: record.textOrNull('order') ?? order,
    fate: record.nameOrNull('fate', recordedFates) ?? 'open',
    landedAt: record.integerOrNull('slot'),
    isUnclear: !record.flagOrNull('clear'),
    until: record.integerOrNull('until') ?? undefined,
  };
}
