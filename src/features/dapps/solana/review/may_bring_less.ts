import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { type TokenBalance, tokensAt } from './token_balance';
import { usesUnknownProgram } from './uses_unknown_program';

interface IncomeScope {
  readonly before: readonly TokenBalance[];
  /** The accounts for tokens that the wallet has afterwards. */
  readonly ownAccounts: ReadonlyMap<string, unknown>;
  readonly wallet: string;
}

/**
 * Whether strangers decide what comes until it comes: they hand over an account, or what is in it, and can empty that before.
 * A program that nobody knows can pay in a trial only. The amounts of payments are in what the wallet signs.
 */
export function mayBringLess(
  transaction: SolanaDappTransaction,
  { before, ownAccounts, wallet }: IncomeScope,
): boolean {
  const { accountKeys, effects } = transaction;
  const isOwn = (account: string) => account === wallet || ownAccounts.has(account);
  const isPromise = (effect: SolanaEffect) => {
    switch (effect.kind) {
      case 'close': {
        const { account, authority, destination } = effect;
        const holder = tokensAt(account, before, accountKeys)?.owner ?? authority;
        return holder !== wallet && isOwn(destination);
      }
      case 'takeExcess':
      case 'takeFees':
      case 'upgrade':
        return effect.authority !== wallet && isOwn(effect.destination);
      case 'setAuthority':
        return effect.authority !== wallet && effect.newAuthority === wallet;
      default:
        return false;
    }
  };
  return (
    effects.some(isPromise) ||
    [...ownAccounts.keys()].some((account) => usesUnknownProgram(transaction, account))
  );
}
