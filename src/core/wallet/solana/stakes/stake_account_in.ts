import { jsonMember } from '../../../utils/json_member';
import { isJsonObject } from '../../../utils/json_object';
import { integerOrNull } from '../rpc/solana_answers';
import { stakeProgram, systemProgram } from '../solana_programs';
import type { SolanaStakeAccount } from '../state/solana_stake_account';

/** Stands for an epoch that never comes. */
const never = 2n ** 64n - 1n;

/** What a node sent of an account; null for anything but a stake that somebody can take back. */
export function stakeAccountIn(address: string, value: unknown): SolanaStakeAccount | null {
  const lamports = integerOrNull(jsonMember(value, 'lamports'));
  const info = jsonMember(value, 'data', 'parsed', 'info');
  const meta = jsonMember(info, 'meta');
  const staker = jsonMember(meta, 'authorized', 'staker');
  const withdrawer = jsonMember(meta, 'authorized', 'withdrawer');
  const lockup = jsonMember(meta, 'lockup');
  if (
    lamports === null ||
    jsonMember(value, 'owner') !== stakeProgram ||
    !isStakeType(jsonMember(value, 'data', 'parsed', 'type')) ||
    typeof staker !== 'string' ||
    typeof withdrawer !== 'string' ||
    !isJsonObject(lockup)
  ) {
    return null;
  }
  const delegation = jsonMember(info, 'stake', 'delegation');
  const { activationEpoch, deactivationEpoch, stake, voter } = isJsonObject(delegation) ? delegation : {};
  if (![activationEpoch, deactivationEpoch, stake].every(isReadable)) {
    return null;
  }
  const { custodian } = lockup;
  return {
    address,
    lamports,
    staker,
    withdrawer,
    voter: typeof voter === 'string' ? voter : null,
    stake: amountIn(stake),
    from: epochIn(activationEpoch),
    until: epochIn(deactivationEpoch),
    lockEpoch: timeIn(integerOrNull(lockup.epoch)),
    lockUntil: timeIn(integerOrNull(lockup.unixTimestamp)),
    custodian: typeof custodian === 'string' && custodian !== systemProgram ? custodian : null,
  };
}

/** The same for one that a search found. */
export function foundStakeAccountIn(entry: unknown): SolanaStakeAccount | null {
  const address = jsonMember(entry, 'pubkey');
  return typeof address === 'string' ? stakeAccountIn(address, jsonMember(entry, 'account')) : null;
}

function isStakeType(type: unknown): boolean {
  return type === 'initialized' || type === 'delegated';
}

/** Nodes write these numbers as texts. One that is no number spoils its account. */
function isReadable(number: unknown): boolean {
  return typeof number !== 'string' || /^\d+$/.test(number);
}

function amountIn(text: unknown): bigint | null {
  return typeof text === 'string' ? BigInt(text) : null;
}

function epochIn(text: unknown): number | null {
  const epoch = amountIn(text);
  return epoch === null || epoch === never ? null : timeIn(epoch);
}

/**
 * Anybody can lock a stake for this wallet until any time. One that a number can't hold exactly would make the stored
 * state unreadable.
 */
function timeIn(time: bigint | null): number {
  const number = Number(time ?? 0n);
  return Math.min(Math.max(number, 0), Number.MAX_SAFE_INTEGER);
}
