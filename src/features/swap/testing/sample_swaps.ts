/*
 * Builds swap states and orders with long names and large amounts, as a layout has to bear them.
 * `sampleSwapOf` puts them over the plain sample state, `sampleOutsideSwap` turns its direction
 * round, and `sampleOrder` takes the assets of such a state, so that order and form agree. Amounts
 * pass through `unitsOf`, which fits them to the decimals of each asset.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { ProviderOrder } from '../domain/orders/provider_order';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import type { UnifiedSwapFields } from '../presentation/unified_swap_fields';
import type { UnifiedSwapState } from '../presentation/unified_swap_state';
import { sampleSwapState } from './sample_swap_state';

/** As long as names of strangers get. */
export const longestAsset = new SwapAsset({
  ticker: 'WWWWWWWWWWWWWWW…',
  network: 'LONG',
  name: 'MMMMMMMMMMMMMMMMMMMMMMMMMM…',
  networkLabel: 'Arbitrum One (Layer 2)',
  decimals: 18,
});

/**
 * The amount is in ten-thousandths of a coin: 12_345_000n is 1234.5 coins, or 123_450_000_000n
 * with 8 decimals. Multiplying before dividing keeps assets with fewer than four decimals right;
 * what is smaller than their unit is cut off.
 */
export function unitsOf(asset: SwapAsset, tenThousandths: bigint): bigint {
  return (10n ** BigInt(swapFormattingAsset(asset).decimals) * tenThousandths) / 10_000n;
}

interface SampleSwap extends Partial<UnifiedSwapFields> {
  /** Of the best quote. */
  readonly terms?: Partial<ProviderQuote>;
}

/** What the galleries show: a wallet's own coin becomes one of another chain, and three providers offer it. */
export function sampleSwapOf(coin: CoinType, { terms, ...changes }: SampleSwap = {}): UnifiedSwapState {
  const state = sampleSwapState(coin);
  // Read before the state is copied, because the amounts below are scaled by the decimals of these
  // assets.
  const { from = state.from, to = state.to } = changes;
  // Chosen by the wallet's coin alone. A caller who changes `to` passes a fitting
  // `destinationAddress` too.
  const payee = coin === CoinType.bitcoin ? CoinType.ethereum : CoinType.bitcoin;
  // The id comes from the name: 'Swift Exchange' becomes 'swiftexchange', which `sampleOrder`
  // names as its provider.
  const quote = (name: string, amountTo: bigint, others: Partial<ProviderQuote> = {}) =>
    new ProviderQuote({
      provider: name.toLowerCase().replaceAll(' ', ''),
      name,
      ok: true,
      amountTo: unitsOf(to, amountTo),
      rateType: 'float',
      etaMinutes: 15,
      ...others,
    });
  // '1234.5' and 12_345_000n ten-thousandths are the same amount and must change together.
  return state.copyWith({
    amountText: '1234.5',
    quotedAmount: unitsOf(from, 12_345_000n),
    unlockedBalances: new Map([
      [nativeAsset(coin).id, unitsOf(CuratedSwapAssets.defaultFor(coin), 1_234_567_891n)],
    ]),
    usdPrices: new Map(
      [from, to, CuratedSwapAssets.defaultFor(coin)].map((asset) => [swapFormattingAsset(asset).id, 31.37]),
    ),
    quotes: [
      quote('Swift Exchange', 12_123_456n, terms),
      quote('A provider whose name never seems to end', 11_876_543n, { rateType: 'fixed', etaMinutes: 120 }),
      quote('Harbour', 11_500_000n, { etaMinutes: null, bridgeFeeShare: 0.015 }),
    ],
    destinationAddress: sampleAddresses[payee.name],
    ...changes,
  });
}

/** Somebody pays from outside, and the wallet only receives. */
export function sampleOutsideSwap(coin: CoinType, changes: SampleSwap = {}): UnifiedSwapState {
  const from = sampleSwapState(coin).to;
  const to = CuratedSwapAssets.defaultFor(coin);
  return sampleSwapOf(coin, { from, to, walletAddress: sampleAddresses[coin.name], ...changes });
}

export function sampleOrder(
  { from, to }: UnifiedSwapState,
  changes: Partial<ProviderOrder> = {},
): ProviderOrder {
  // One smallest unit above the quoted amount, so the order shows every decimal: with 8 decimals,
  // 1234.50000001.
  return new ProviderOrder({
    provider: 'swiftexchange',
    id: 'a1b2c3d4-e5f6-7890-abcd-ef0123456789',
    status: 'waiting',
    depositAddress: sampleAddresses.bitcoin,
    amount: unitsOf(from, 12_345_000n) + 1n,
    amountTo: unitsOf(to, 12_123_456n),
    ...changes,
  });
}
