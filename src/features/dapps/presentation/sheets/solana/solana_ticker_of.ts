import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { SolanaAssetChange } from '../../../solana/review/solana_transaction_review';
import { isWrappedSol } from '../../../solana/review/token_balance';

/** Null for a token that the wallet doesn't know. Trades use SOL as a token, which no wallet lists. */
export function solanaTickerOf({ asset, mint }: Pick<SolanaAssetChange, 'asset' | 'mint'>): string | null {
  return asset?.ticker ?? (isWrappedSol({ mint }) ? SolanaDappMessages.wrappedSol : null);
}
