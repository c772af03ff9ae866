/*
 * Draws the review step of a swap once for each of several sample states of the coin that the
 * gallery passes in. A record maps each title to a state from `sampleSwapOf`, and its entries are
 * then rendered one below the other, each as a `SwapReviewView` in its own `SwapScreenSample`. The
 * states are fixed and events end in a function that does nothing, so pressing a button changes
 * nothing here.
 */
import { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Samples } from '#/design_system/gallery/samples';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { initSampleWallet } from '#/features/send/testing/init_sample_wallet';
import { BridgeDepositBelowMarketFailure } from '../../domain/bridge/bridge_deposit_failures';
import { nativeProviderId } from '../../domain/swap_provider';
import { longestAsset, sampleSwapOf } from '../../testing/sample_swaps';
import { SwapScreenSample } from '../../testing/swap_screen_sample';
import type { UnifiedSwapState } from '../unified_swap_state';
import { SwapReviewView } from './swap_review_view';

initSampleWallet('Everyday wallet');

const nothing = () => {};
/**
 * The bridge gives 960 of 1000 parts, so this sample is 4 % below the market.
 */
const values = { bridgeValue: 960_000_000n, marketValue: 1_000_000_000n };

export default function SwapReview({ coin }: GalleryPageProps) {
  const { from } = sampleSwapOf(coin);
  // Titles serve as keys too, so two equal ones would leave a single sample. Ten to the power of
  // `decimals` is one whole coin: with 18 decimals the ordinary fee of 10^16 is 0.01 coin, the
  // high one of 10^27 a billion coins. `?? from` keeps a sample alive when the curated list lacks
  // its asset. For coins other than Zano the last entry spreads `false`, which adds nothing.
  const samples: Record<string, UnifiedSwapState> = {
    'An ordinary swap': sampleSwapOf(coin, { terms: { depositFee: 10n ** BigInt(coin.decimals - 2) } }),
    'The longest amounts and names, and a high fee': sampleSwapOf(coin, {
      to: longestAsset,
      amountText: '1234567890.1234',
      terms: {
        amountTo: 123_456_789_012_345_678_901_234_567n,
        bridgeFeeShare: 0.015,
        depositFee: 10n ** BigInt(coin.decimals + 9),
        name: 'A provider whose name never seems to end',
      },
    }),
    'With a memo, being confirmed': sampleSwapOf(coin, {
      status: 'confirming',
      to: CuratedSwapAssets.byKey('TON:TON') ?? from,
      destinationAddress: 'UQBvW8Z5huBkMJYdnfAEM5JqTNkuWX3diqYENkWsIL0XggGG',
      destinationMemo: '1234567890',
    }),
    'The bridge gives less than the market': sampleSwapOf(coin, {
      failure: new BridgeDepositBelowMarketFailure('', 1n, values),
    }),
    ...(coin === CoinType.zano && {
      'Within Zano': sampleSwapOf(coin, {
        to: CuratedSwapAssets.byKey('TDUSD:ZANO') ?? from,
        terms: { provider: nativeProviderId, name: 'Tindral Dollar', rateType: 'atomic', etaMinutes: null },
      }),
    }),
  };
  return (
    <Samples>
      {Object.entries(samples).map(([title, state]) => (
        <SwapScreenSample key={title} title={title}>
          <SwapReviewView
            state={state}
            add={nothing}
            header={<PushScreenHeader title="Review swap" onBack={nothing} />}
          />
        </SwapScreenSample>
      ))}
    </Samples>
  );
}
