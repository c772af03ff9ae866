/*
 * Shows the history screen and the details sheet with made-up swaps, for the design gallery. One
 * row is built for each order status, and a few indexes are bent to show special cases: an unknown
 * asset, a private payment, a missing wallet. The callbacks do nothing, so the samples stand
 * still.
 */
import { WalletRecord } from '#/core/registry/wallet_record';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { swapOrderStatuses } from '#/core/swaps/swap_order_status';
import { sampleSwap } from '#/core/swaps/testing/sample_swap';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleSwapOf, unitsOf } from '../../testing/sample_swaps';
import { SwapSheet } from '../parts/swap_sheet';
import { SwapHistoryDetails } from './swap_history_details';
import { SwapHistoryRow } from './swap_history_row';
import { SwapHistoryState } from './swap_history_state';
import { SwapHistoryView } from './swap_history_view';

const nothing = () => {};
const noWait = async () => {};
const phone = { position: 'relative', height: 780, margin: '0 -20px', container: 'screen / size' } as const;
const sheet = { display: 'flex', height: 700, margin: '0 -20px' } as const;
/**
 * In milliseconds: 24 × 60 × 60 × 1000.
 */
const day = 86_400_000;

export default function SwapHistory({ coin }: GalleryPageProps) {
  const { from, to } = sampleSwapOf(coin);
  const wallet = new WalletRecord({ id: 'w', displayName: 'Everyday wallet', coin, createdAt: 0 });
  // Each row starts a day before the one above it, which keeps the newest-first order that the
  // state promises. The paid amount grows tenfold by index and starts again after seven: index 6
  // multiplies by 1,000,000, index 7 by 1.
  const rows = swapOrderStatuses.map((status, index) => {
    // Its asset is null and its key is 'GONE:SOMEWHERE', so the row has to read the ticker "GONE"
    // and the network "SOMEWHERE" out of the key.
    const isUnknown = index === 5;
    return new SwapHistoryRow({
      entry: sampleSwap({
        id: `cross:${index}`,
        orderId: `a1b2c3d4-e5f6-7890-abcd-ef012345678${index}`,
        status,
        fromKey: isUnknown ? 'GONE:SOMEWHERE' : from.key,
        toKey: to.key,
        createdAt: 1_798_000_000_000 - index * day,
        updatedAt: 1_798_000_000_000,
        amountFrom: unitsOf(from, 12_345_678n * 10n ** BigInt(index % 7)),
        amountTo: unitsOf(to, 87_654_321n),
        depositAddress: 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4',
        depositExtraId: index === 0 ? '1234567890' : '',
        isMadeHere: true,
        kind: index === 3 ? 'privatePay' : 'swap',
      }),
      providerName: 'Swift Exchange',
      from: isUnknown ? null : CuratedSwapAssets.byKey(from.key),
      to,
      wallet: index === 4 ? null : wallet,
    });
  });
  const page = (state: SwapHistoryState) => (
    <div style={phone}>
      <SwapHistoryView state={state} onRefresh={noWait} onOpen={nothing} onBack={nothing} />
    </div>
  );
  // Undefined if there were no statuses, hence the check before the sheet's details.
  const [first] = rows;
  return (
    <Samples>
      <Sample title="All that can become of a swap">
        {page(new SwapHistoryState({ status: 'loaded', rows, refreshing: true }))}
      </Sample>
      <Sample title="None yet">
        {page(new SwapHistoryState({ status: 'loaded', rows: [], refreshing: false }))}
      </Sample>
      <Sample title="One of them">
        <div style={sheet}>
          <SwapSheet title="Swap" onClose={nothing}>
            {first && <SwapHistoryDetails row={first} />}
          </SwapSheet>
        </div>
      </Sample>
    </Samples>
  );
}
