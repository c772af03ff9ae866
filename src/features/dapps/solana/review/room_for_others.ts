import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { depositIn, type TokenBalance, tokensAt } from './token_balance';

interface RoomScope {
  readonly after: readonly TokenBalance[];
  readonly calledEffects: readonly SolanaEffect[];
  readonly postBalances: readonly bigint[];
  readonly wallet: string;
}

/**
 * How many accounts of others the wallet may have to pay for, beyond those that it paid for in the trial. Their owners can
 * close them before the transaction arrives, and again after it.
 */
export function roomForOthers(
  { accountKeys, effects }: SolanaDappTransaction,
  { after, calledEffects, postBalances, wallet }: RoomScope,
): number {
  const asked = effects.flatMap((effect) =>
    effect.kind === 'makeRoom' && effect.payer === wallet && effect.owner !== wallet ? effect.account : [],
  );
  /** Not those where somebody else has put most of it, who may take it back. */
  const isWhole = (account: string, lamports: bigint) => {
    const tokens = tokensAt(account, after, accountKeys);
    return tokens !== undefined && lamports >= depositIn(tokens, postBalances);
  };
  const paid = calledEffects.flatMap((effect) =>
    effect.kind === 'createAccount' && effect.source === wallet && isWhole(effect.newAccount, effect.lamports)
      ? effect.newAccount
      : [],
  );
  const timesIn = (accounts: readonly string[], wanted: string) =>
    accounts.filter((account) => account === wanted).length;
  return [...new Set(asked)].reduce(
    (sum, account) => sum + Math.max(0, timesIn(asked, account) - timesIn(paid, account)),
    0,
  );
}
