import { stakeProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';

const [delegate, deactivate] = [2, 5];
const moves: readonly (number | null)[] = [delegate, deactivate];

/**
 * Whether a page gives a stake to another validator, who may keep all that it earns, or ends it. Balances stay the same, and
 * the wallet doesn't read whose stake it is.
 */
export function movesStake({ accountKeys, wire }: SolanaDappTransaction, account: string): boolean {
  const place = accountKeys.indexOf(account);
  return wire.message.instructions.some(
    ({ accountIndexes, data, programIndex }) =>
      accountKeys[programIndex] === stakeProgram &&
      accountIndexes.includes(place) &&
      moves.includes(new InstructionData(data).uint32(0)),
  );
}
