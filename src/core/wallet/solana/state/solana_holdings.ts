import { lamportsOut, type SolanaPendingSend } from './solana_pending_send';
import type { SolanaState } from './solana_state';

/** What payments take of the wallet's SOL that a balance doesn't show. It was read just now, or at this slot. */
export function lamportsInFlight(state: SolanaState, readAt?: number | null): bigint {
  return unreadSends(state, readAt).reduce((sum, send) => sum + lamportsOut(send), 0n);
}

export function availableLamports(state: SolanaState): bigint {
  return atLeastZero((state.lamports ?? 0n) - lamportsInFlight(state, state.slot));
}

/** The same for a token. */
export function tokensInFlight(state: SolanaState, assetId: string, readAt?: number | null): bigint {
  const sends = unreadSends(state, readAt).filter(
    (send) => send.assetId === assetId && send.fate !== 'failed',
  );
  return sends.reduce((sum, { amount }) => sum + amount, 0n);
}

/** Frozen tokens count: people have them, though they can't send them. */
export function availableTokens(state: SolanaState, mint: string, assetId: string): bigint {
  const accounts = [...state.tokenAccounts.values()].filter((account) => account.mint === mint);
  const held = accounts.reduce((sum, { amount }) => sum + amount, 0n);
  return atLeastZero(held - tokensInFlight(state, assetId, state.slot));
}

function unreadSends({ pendingSends }: SolanaState, readAt?: number | null): readonly SolanaPendingSend[] {
  const now = readAt ?? Number.POSITIVE_INFINITY;
  return [...pendingSends.values()].filter(({ landedAt }) => landedAt === null || landedAt > now);
}

/** The accounts can show a payment before anybody has said that it landed, which would take it off twice. */
function atLeastZero(amount: bigint): bigint {
  return amount > 0n ? amount : 0n;
}
