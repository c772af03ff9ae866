import { isSolanaTokenProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { isFixedAccount } from './is_fixed_account';
import { type TokenBalance, tokensAt } from './token_balance';
import { usesUnknownProgram } from './uses_unknown_program';

interface IncomeScope {
  readonly before: readonly TokenBalance[];
  readonly after: readonly TokenBalance[];
  /** Of the SOL in all accounts. */
  readonly preBalances: readonly bigint[];
  readonly wallet: string;
}

/**
 * Whether strangers decide what comes until it comes: they hand over an account, or what is in it, and can empty that before.
 * A program that nobody knows can pay in a trial only. The amounts of payments are in what the wallet signs.
 */
export function mayBringLess(
  transaction: SolanaDappTransaction,
  { after, before, preBalances, wallet }: IncomeScope,
): boolean {
  const { accountKeys, effects, wire } = transaction;
  /** What it gets is all in the transaction. */
  const isNew = (place: number) => (preBalances[place] ?? 0n) === 0n;
  /** Code and other things that can be closed are whose who may do that. */
  const isForTokens = (place: number) =>
    wire.message.instructions.some(
      ({ accountIndexes, programIndex }) =>
        isSolanaTokenProgram(accountKeys[programIndex] ?? '') && accountIndexes.includes(place),
    );
  const isPromise = (effect: SolanaEffect) => {
    switch (effect.kind) {
      case 'close':
      case 'takeExcess': {
        const { account, authority, destination } = effect;
        const place = accountKeys.indexOf(account);
        const holder = isForTokens(place) ? tokensAt(account, before, accountKeys)?.owner : authority;
        return holder !== wallet && !isNew(place) && (destination === wallet || destination !== authority);
      }
      case 'takeFees':
      case 'upgrade':
        return effect.authority !== wallet && effect.destination !== effect.authority;
      default:
        return false;
    }
  };
  /** Into an account that the wallet gets only now, or that can be somebody else's by then. */
  const isIncome = (balance: TokenBalance) => {
    const { accountIndex, amount, owner } = balance;
    const place = accountIndex ?? -1;
    const former = before.find((one) => one.accountIndex === accountIndex);
    const isMore = former?.owner !== wallet || (amount ?? 0n) > (former.amount ?? 0n);
    return owner === wallet && isMore && !isNew(place) && !isFixedAccount(accountKeys[place] ?? '', balance);
  };
  return (
    effects.some(isPromise) ||
    after.some(isIncome) ||
    accountKeys.some((account) => usesUnknownProgram(transaction, account))
  );
}
