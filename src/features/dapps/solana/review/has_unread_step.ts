import {
  associatedTokenProgram,
  isSolanaTokenProgram,
  lookupTableProgram,
  stakeProgram,
  tokenPrograms,
} from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';
import { solanaEffectsOf, upgradeableLoaderProgram } from '../effects/solana_effects_of';
import { type TokenPart, tokenPartsOf } from '../effects/token_effects_of';

/** By the numbers of instructions that take nothing from whoever signs, and have no effect that a sheet could name. */
const harmless: ReadonlyMap<string, readonly (number | null)[]> = new Map([
  ...tokenPrograms.map((program): [string, number[]] => [program, [1, 2, 5, 11, 19, 30, 34]]),
  [associatedTokenProgram, [2]],
  [lookupTableProgram, [0, 1, 2, 3]],
  [stakeProgram, [2, 3, 5, 7, 16, 17]],
  [upgradeableLoaderProgram, [0, 1, 2, 6, 8, 9]],
]);
/** Token programs have texts about tokens written by instructions whose first bytes are larger. */
const firstOfTexts = 100;

/**
 * Whether the wallet allows something that it can't read, though it knows the program: these get new instructions, and some
 * change a token that the wallet has made.
 */
export function hasUnreadStep({ accountKeys, wire }: SolanaDappTransaction, wallet: string): boolean {
  return wire.message.instructions.some(({ accountIndexes, data, programIndex }) => {
    const program = accountKeys[programIndex] ?? '';
    const accounts = Array.from(accountIndexes, (index) => accountKeys[index] ?? '');
    const parts = isSolanaTokenProgram(program) ? tokenPartsOf(accounts, data) : [{ accounts, bytes: data }];
    return parts.some((part) => part.accounts.includes(wallet) && !isRead(program, part));
  });
}

function isRead(program: string, { accounts, bytes }: TokenPart): boolean {
  const data = new InstructionData(bytes);
  const isOfTokens = isSolanaTokenProgram(program);
  const number = isOfTokens || program === associatedTokenProgram ? data.byte(0) : data.uint32(0);
  return (
    harmless.get(program)?.includes(number) ||
    (isOfTokens && (number ?? 0) >= firstOfTexts) ||
    solanaEffectsOf(program, accounts, bytes).length > 0
  );
}
