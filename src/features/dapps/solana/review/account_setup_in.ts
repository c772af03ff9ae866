import { isSolanaTokenProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaEffect } from '../effects/solana_effect';

/** In lamports. No token account needs more. */
export const largestDeposit = 2_700_000n;

interface SetupScope {
  /** The wallet's token accounts after the transaction, with the deposits in them. */
  readonly ownAccounts: ReadonlyMap<string, bigint>;
  readonly wallet: string;
}

/**
 * What the wallet pays into new token accounts of its own, as far as it stays there, and as far as they need it: whoever made
 * the token can freeze them, and all that is in there. One that is closed and opened again on the way counts once: what was in
 * it before has gone to someone.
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
    const kept = left > lamports ? lamports : left;
    return sum + (kept > largestDeposit ? largestDeposit : kept);
  }, 0n);
}
