import type { JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';

/** A stake that the wallet can take back. */
export interface SolanaStakeAccount {
  readonly address: string;
  /** All that lies there: what is staked, the account's deposit, and what came later. */
  readonly lamports: bigint;
  readonly staker: string;
  readonly withdrawer: string;
  /** The vote account that it is delegated to. */
  readonly voter: string | null;
  /** The delegated lamports. */
  readonly stake: bigint | null;
  /** The epoch in which it began to start. */
  readonly from: number | null;
  /** The epoch in which it began to stop. */
  readonly until: number | null;
  /** Nobody but the custodian withdraws before this epoch and this time, in seconds. 0: no such lock. */
  readonly lockEpoch: number;
  readonly lockUntil: number;
  readonly custodian: string | null;
}

export function solanaStakeAccountToJson(account: SolanaStakeAccount): JsonObject {
  const { address, custodian, from, lamports, lockEpoch, lockUntil, stake, staker, until, voter } = account;
  return {
    address,
    lamports: String(lamports),
    staker,
    withdrawer: account.withdrawer,
    ...(voter !== null && { voter }),
    ...(stake !== null && { stake: String(stake) }),
    ...(from !== null && { from }),
    ...(until !== null && { until }),
    ...(lockEpoch !== 0 && { lockEpoch }),
    ...(lockUntil !== 0 && { lockUntil }),
    ...(custodian !== null && { custodian }),
  };
}

export function solanaStakeAccountFromJson(json: unknown): SolanaStakeAccount {
  const record = new JsonRecord(json);
  return {
    address: record.text('address'),
    lamports: record.amount('lamports'),
    staker: record.text('staker'),
    withdrawer: record.text('withdrawer'),
    voter: record.textOrNull('voter'),
    stake: record.amountOrNull('stake'),
    from: record.integerOrNull('from'),
    until: record.integerOrNull('until'),
    lockEpoch: record.integerOrNull('lockEpoch') ?? 0,
    lockUntil: record.integerOrNull('lockUntil') ?? 0,
    custodian: record.textOrNull('custodian'),
  };
}
