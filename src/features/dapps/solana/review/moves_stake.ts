import { stakeProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';

const [delegate, deactivate] = [2, 5];
const moves: readonly (number | null)[] = [delegate, deactivate];

/**
 * Whether a page gives a stake that is there already to another validator, who may keep all that it earns, or ends it.
 * Balances stay the same. What a new stake takes is shown as any other payment.
 */
export function movesStake({ accountKeys, effects, wire }: SolanaDappTransaction, wallet: string): boolean {
  const place = accountKeys.indexOf(wallet);
  const isNew = (stake: string | undefined) =>
    effects.some((effect) => effect.kind === 'createAccount' && effect.newAccount === stake);
  return wire.message.instructions.some(
    ({ accountIndexes, data, programIndex }) =>
      accountKeys[programIndex] === stakeProgram &&
      accountIndexes.includes(place) &&
      moves.includes(new InstructionData(data).uint32(0)) &&
      !isNew(accountKeys[accountIndexes[0] ?? -1]),
  );
}
