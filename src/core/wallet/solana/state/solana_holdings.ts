import { lamportsOut } from './solana_pending_send';
import type { SolanaState } from './solana_state';

/** What payments on the way take of the wallet's SOL. */
export function lamportsInFlight({ pendingSends }: SolanaState): bigint {
  return [...pendingSends.values()].reduce((sum, send) => sum + lamportsOut(send), 0n);
}

export function availableLamports(state: SolanaState, unread: bigint): bigint {
  return atLeastZero((state.lamports ?? 0n) - lamportsInFlight(state) - unread);
}

/** What payments on the way take of a token. */
export function tokensInFlight({ pendingSends }: SolanaState, assetId: string): bigint {
  const sends = [...pendingSends.values()].filter((send) => send.assetId === assetId);
  return sends.reduce((sum, { amount }) => sum + amount, 0n);
}

/** Frozen tokens count: people have them, though they can't send them. */
export function availableTokens(state: SolanaState, mint: string, assetId: string): bigint {
  const accounts = [...state.tokenAccounts.values()].filter((account) => account.mint === mint);
  const held = accounts.reduce((sum, { amount }) => sum + amount, 0n);
  return atLeastZero(held - tokensInFlight(state, assetId));
}

/** The accounts can show a payment before it counts as settled, which would take it off twice. */
function atLeastZero(amount: bigint): bigint {
  return amount > 0n ? amount : 0n;
}
