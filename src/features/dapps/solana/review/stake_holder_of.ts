import { stakeProgram, systemProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';
import { takesSolFrom } from './takes_sol_from';

/** By the kinds of instructions that make a stake ready and give it to a validator. */
const openings: readonly (number | null)[] = [0, 2, 9];

/**
 * Who can take what a transaction puts into a new stake, or keep its owner from doing so. It is the account itself where that
 * isn't one person: until the stake is ready, whoever has its key can empty it.
 */
export function stakeHolderOf(
  { accountKeys, effects, wire }: SolanaDappTransaction,
  account: string,
  wallet: string,
): string {
  const place = accountKeys.indexOf(account);
  const isOnlyOpened = wire.message.instructions.every(({ accountIndexes, data, programIndex }) => {
    const program = accountKeys[programIndex];
    const isOpening = program === stakeProgram && openings.includes(new InstructionData(data).uint32(0));
    return isOpening || program === systemProgram || !accountIndexes.includes(place);
  });
  const isEmptied = effects.some((effect) => takesSolFrom(account, effect));
  const holders = effects.flatMap((effect) =>
    effect.kind === 'openStake' && effect.account === account
      ? [effect.withdrawer, effect.custodian ?? wallet]
      : [],
  );
  const [holder = wallet, another] = new Set(holders.filter((one) => one !== wallet));
  return isOnlyOpened && !isEmptied && holders.length > 0 && another === undefined ? holder : account;
}
