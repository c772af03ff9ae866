import { isSolanaTokenProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaEffect } from '../effects/solana_effect';

interface SetupScope {
  /** The wallet's token accounts after the transaction, with the deposits in them. */
  readonly ownAccounts: ReadonlyMap<string, bigint>;
  readonly wallet: string;
}

/**
 * What the wallet pays into new token accounts of its own, as far as it stays there. One that is closed and opened again
 * on the way counts once: what was in it before has gone to someone.
 */
export function accountSetupIn(
  effects: readonly SolanaEffect[],
  { ownAccounts, wallet }: SetupScope,
): bigint {
  const paid = new Map<string, bigint>();
  for (const effect of effects) {
    if (
      effect.kind === 'createAccount' &&
      effect.source === wallet &&
      isSolanaTokenProgram(effect.owner ?? '')
    ) {
      paid.set(effect.newAccount, (paid.get(effect.newAccount) ?? 0n) + effect.lamports);
    }
  }
  return [...paid].reduce((sum, [account, lamports]) => {
    const left = ownAccounts.get(account) ?? 0n;
    const hadSome = left > lamports;
    return sum + (hadSome ? lamports : left);
  }, 0n);
}
