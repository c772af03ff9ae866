import { jsonMember } from '../../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { answerValue, confirmed, integerOf } from '../rpc/solana_answers';
import type { SolanaCall } from '../rpc/solana_rpc';

export const minimumStakeCall: SolanaCall = ['getStakeMinimumDelegation', [confirmed]];

export function validatorCall(vote: string): SolanaCall {
  return ['getVoteAccounts', [{ votePubkey: vote, ...confirmed }]];
}

/** What an open wallet has learned of the network's side of staking. */
export class StakeNetwork {
  #minimum: bigint | null = null;
  readonly #voting = new Map<string, boolean>();

  /** The least that can be staked. Null until somebody asked. */
  get minimum(): bigint | null {
    return this.#minimum;
  }

  /** Whether each validator voted when it was last asked for, by its vote account. */
  get voting(): ReadonlyMap<string, boolean> {
    return this.#voting;
  }

  /** Takes the answer to `minimumStakeCall`. */
  readMinimum(answer: unknown): bigint {
    this.#minimum = integerOf(answerValue(answer));
    return this.#minimum;
  }

  /** Takes the answer to `validatorCall`. Gives what the network has of the validator, or null when it doesn't vote. */
  readValidator(vote: string, answer: unknown): JsonObject | null {
    const current = firstIn(answer, 'current');
    if (isJsonObject(current)) {
      this.#voting.set(vote, true);
      return current;
    }
    // Of one that has closed its account no node knows anything.
    if (Array.isArray(jsonMember(answer, 'delinquent'))) {
      this.#voting.set(vote, false);
    }
    return null;
  }
}

function firstIn(answer: unknown, list: 'current' | 'delinquent'): unknown {
  const entries = jsonMember(answer, list);
  return Array.isArray(entries) ? entries[0] : undefined;
}
