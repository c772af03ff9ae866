import { stakeProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';

const [delegate, deactivate] = [2, 5];
const moves: readonly (number | null)[] = [delegate, deactivate];
/** By the kind of an instruction that splits, merges or moves a stake: where the one stands that gets something of another. */
const receivers: ReadonlyMap<number | null, number> = new Map([
  [3, 1],
  [7, 0],
  [16, 1],
  [17, 1],
]);

/**
 * Whether a page gives a stake that is there already to another validator, who may keep all that it earns, or ends it.
 * Balances stay the same. What a new stake takes is shown as any other payment.
 */
export function movesStake({ accountKeys, effects, wire }: SolanaDappTransaction, wallet: string): boolean {
  const place = accountKeys.indexOf(wallet);
  const steps = wire.message.instructions
    .filter(({ programIndex }) => accountKeys[programIndex] === stakeProgram)
    .map(({ accountIndexes, data }) => ({ accountIndexes, kind: new InstructionData(data).uint32(0) }));
  const isNew = (stake: number | undefined) =>
    effects.some(
      (effect) => effect.kind === 'createAccount' && effect.newAccount === accountKeys[stake ?? -1],
    ) && !steps.some(({ accountIndexes, kind }) => accountIndexes[receivers.get(kind) ?? -1] === stake);
  return steps.some(
    ({ accountIndexes, kind }) =>
      accountIndexes.includes(place) && moves.includes(kind) && !isNew(accountIndexes[0]),
  );
}
