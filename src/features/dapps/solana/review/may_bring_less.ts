import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { type TokenBalance, tokensAt } from './token_balance';
import { usesUnknownProgram } from './uses_unknown_program';

interface IncomeScope {
  readonly before: readonly TokenBalance[];
  readonly wallet: string;
}

/**
 * Whether strangers decide what comes until it comes: they hand over an account, or what is in it, and can empty that before.
 * A program that nobody knows can pay in a trial only. The amounts of payments are in what the wallet signs.
 */
export function mayBringLess(transaction: SolanaDappTransaction, { before, wallet }: IncomeScope): boolean {
  const { accountKeys, effects } = transaction;
  const isPromise = (effect: SolanaEffect) => {
    switch (effect.kind) {
      case 'close': {
        const { account, authority, destination } = effect;
        const holder = tokensAt(account, before, accountKeys)?.owner ?? authority;
        return holder !== wallet && destination !== holder;
      }
      case 'takeExcess':
      case 'takeFees':
      case 'upgrade':
        return effect.authority !== wallet && effect.destination !== effect.authority;
      case 'setAuthority':
        return effect.authority !== wallet && effect.newAuthority === wallet;
      default:
        return false;
    }
  };
  return effects.some(isPromise) || accountKeys.some((account) => usesUnknownProgram(transaction, account));
}
