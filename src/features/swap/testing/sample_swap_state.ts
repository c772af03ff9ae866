/*
 * Fills in a swap form by hand over the initial state of a coin, with no wallet or bloc behind it.
 * The caller's changes are spread last, so they win over each field set here.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import type { UnifiedSwapFields } from '../presentation/unified_swap_fields';
import { UnifiedSwapState } from '../presentation/unified_swap_state';

export const sampleQuote = new ProviderQuote({
  provider: 'swift',
  name: 'Swift',
  ok: true,
  amountTo: 200_000n,
  rateType: 'float',
  etaMinutes: 15,
});

/** The form of a synced wallet with ten coins, one of which is to be swapped. */
export function sampleSwapState(
  coin: CoinType = CoinType.ethereum,
  changes: Partial<UnifiedSwapFields> = {},
): UnifiedSwapState {
  const state = UnifiedSwapState.initial(coin);
  const unit = 10n ** BigInt(coin.decimals);
  const balances = new Map([[nativeAsset(coin).id, 10n * unit]]);
  // `amountText` and `quotedAmount` name the same amount: with 8 decimals, '1' is 100_000_000n.
  // Change both together, or the quote belongs to another amount than the text.
  return state.copyWith({
    status: 'form',
    syncStatus: SyncedSyncStatus.instance,
    walletAddress: 'own-address',
    unlockedBalances: balances,
    totalBalances: balances,
    amountText: '1',
    quotes: [sampleQuote],
    quotedAmount: unit,
    destinationAddress: 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq',
    destinationAddressOk: true,
    ...changes,
  });
}
