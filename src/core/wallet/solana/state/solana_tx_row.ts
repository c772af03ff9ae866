import type { JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';
import { type SolanaStakeKind, solanaStakeKinds } from './solana_stake_kind';

/** What one transaction did to the wallet. */
export interface SolanaTxRow {
  readonly sig: string;
  readonly slot: number;
  /** Seconds since the epoch. */
  readonly time: number | null;
  readonly failed: boolean;
  /** The wallet paid for it. */
  readonly payer: boolean;
  /** 0 when somebody else paid. */
  readonly fee: bigint;
  /** By how much the wallet's lamports changed, without the fee. */
  readonly sol: bigint;
  /** Lamports of the wallet that went into new token accounts. */
  readonly setup: bigint | null;
  /** By how much each token changed, by mint. */
  readonly tokens: ReadonlyMap<string, bigint>;
  readonly decimals: ReadonlyMap<string, number>;
  /** Only programs that move money took part. */
  readonly plain: boolean;
  readonly stake: SolanaStakeKind | null;
}

export function solanaTxRowToJson(row: SolanaTxRow): JsonObject {
  const { decimals, failed, fee, payer, plain, setup, sig, slot, sol, stake, time, tokens } = row;
  return {
    sig,
    slot,
    time,
    ...(failed && { failed }),
    ...(payer && { payer }),
    fee: String(fee),
    sol: String(sol),
    ...(setup !== null && { setup: String(setup) }),
    ...(tokens.size > 0 && {
      tokens: Object.fromEntries([...tokens].map(([mint, by]) => [mint, String(by)])),
    }),
    ...(decimals.size > 0 && { decimals: Object.fromEntries(decimals) }),
    ...(plain && { plain }),
    ...(stake !== null && { stake }),
  };
}

export function solanaTxRowFromJson(json: unknown): SolanaTxRow {
  const record = new JsonRecord(json);
  const { decimals, failed, payer, plain, tokens } = json as JsonObject;
  return {
    sig: record.text('sig'),
    slot: record.integer('slot'),
    time: record.integerOrNull('time'),
    failed: failed === true,
    payer: payer === true,
    fee: record.amount('fee'),
    sol: record.amount('sol'),
    setup: record.amountOrNull('setup'),
    tokens: mapFrom(tokens, (entries, mint) => entries.amount(mint)),
    decimals: mapFrom(decimals, (entries, mint) => entries.integer(mint)),
    plain: plain === true,
    stake: record.nameOrNull('stake', solanaStakeKinds),
  };
}

function mapFrom<T>(json: unknown, read: (entries: JsonRecord, name: string) => T): ReadonlyMap<string, T> {
  const entries = new JsonRecord(json ?? {});
  return new Map(Object.keys(json ?? {}).map((name) => [name, read(entries, name)]));
}
