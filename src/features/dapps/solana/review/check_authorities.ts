import type { SolanaEffect } from '../effects/solana_effect';
import { SolanaDappRefusal } from '../solana_dapp_refusal';

/**
 * Whoever may close an account gets the SOL in it, also when somebody else has its tokens. A page can open one for the
 * wallet with much more in it than its deposit, and keep that right.
 */
export function checkAuthorities(
  effects: readonly SolanaEffect[],
  ownAccounts: ReadonlyMap<string, unknown>,
  wallet: string,
): void {
  for (const effect of effects) {
    if (
      effect.kind === 'setAuthority' &&
      ownAccounts.has(effect.account) &&
      (effect.newAuthority ?? wallet) !== wallet
    ) {
      throw new SolanaDappRefusal('handsOverAuthority', effect.account);
    }
  }
}
