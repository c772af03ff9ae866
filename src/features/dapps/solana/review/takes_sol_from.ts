import type { SolanaEffect } from '../effects/solana_effect';

/** Whether SOL leaves an account, by the hand of whoever has its key, or had it before the wallet. */
export function takesSolFrom(account: string, effect: SolanaEffect): boolean {
  switch (effect.kind) {
    case 'close':
    case 'takeExcess':
      return effect.account === account;
    case 'createAccount':
      return effect.source === account;
    case 'transfer':
      return effect.authority === account;
    default:
      return false;
  }
}
