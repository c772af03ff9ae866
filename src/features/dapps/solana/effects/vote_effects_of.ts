import type { JsonObject } from '#/core/utils/json_object';
import { integerOrNull } from '#/core/wallet/solana/rpc/solana_answers';
import type { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { withdrawalEffect } from './stake_effects_of';
import { textOrNull } from './text_or_null';
import { whole } from './whole';

export const voteProgram = 'Vote111111111111111111111111111111111111111';

const withdraw = 3;
/** Give a validator's rights to another key, one of them what its blocks earn. */
const handovers: readonly (number | null)[] = [1, 4, 7, 10, 11];
const handoversInWords = [
  'authorize',
  'authorizeChecked',
  'authorizeWithSeed',
  'authorizeCheckedWithSeed',
  'updateValidatorIdentity',
];

/** Of an instruction for the Vote program, which takes the signature of any account that it names. */
export function voteEffectsOf(accounts: readonly string[], data: InstructionData): readonly SolanaEffect[] {
  const number = data.uint32(0);
  if (handovers.includes(number)) {
    return accounts.slice(1).map(handedOver);
  }
  const withdrawal = number === withdraw ? withdrawalEffect(accounts, data) : null;
  return withdrawal ? [withdrawal] : [];
}

/** As a node puts it, which doesn't name all that may have signed. */
export function parsedVoteEffectOf(type: string, info: JsonObject): SolanaEffect | null {
  if (handoversInWords.includes(type)) {
    return handedOver(null);
  }
  const [destination, authority] = [info.destination, info.withdrawAuthority].map(textOrNull);
  return type === 'withdraw' && authority
    ? whole({
        kind: 'stakeWithdraw',
        lamports: integerOrNull(info.lamports) ?? 0n,
        signers: [authority],
        destination,
      })
    : null;
}

/** To whomever: no validator changes its keys on a web page. */
function handedOver(authority: string | null): SolanaEffect {
  return { kind: 'stakeAuthorize', authority, newAuthority: '' };
}
