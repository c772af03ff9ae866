import type { SolanaEffect } from '../effects/solana_effect';
import type { SolanaEnding } from './solana_transaction_review';
import { type TokenBalance, tokensAt } from './token_balance';

interface EndingScope {
  readonly accountKeys: readonly string[];
  readonly balances: readonly TokenBalance[];
  readonly wallet: string;
}

/** Balances show nothing of it, or only the deposit that comes back. */
export function endingsIn(
  effects: readonly SolanaEffect[],
  { accountKeys, balances, wallet }: EndingScope,
): readonly SolanaEnding[] {
  const isNewToken = (account: string) =>
    effects.some((effect) => effect.kind === 'newToken' && effect.mint === account);
  return effects.flatMap((effect): readonly SolanaEnding[] => {
    if (effect.kind === 'close' && effect.authority === wallet && effect.program !== undefined) {
      return [{ kind: 'closed', address: effect.program }];
    }
    // Whoever has tokens loses nothing by being the only one who can close their account.
    const isGivenUp =
      effect.kind === 'setAuthority' &&
      effect.authority === wallet &&
      effect.newAuthority === null &&
      !isNewToken(effect.account) &&
      !tokensAt(effect.account, balances, accountKeys);
    return isGivenUp ? [{ kind: 'givenUp', address: effect.account }] : [];
  });
}
