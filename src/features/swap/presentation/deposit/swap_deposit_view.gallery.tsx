/*
 * Builds a gallery page that shows SwapDepositView in its many situations, from an order being
 * made to one that has ended. The samples start from two swaps, one paid by the wallet and one
 * from outside, and override only what sets the situation apart. Each then goes through the real
 * view, with actions that do nothing, so a sample shows what the view derives from such a state.
 * The names in the record are both title and React key, so they have to be unique.
 */
import { ArrivedPaymentFailure } from '#/core/error/transaction_errors';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Samples } from '#/design_system/gallery/samples';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { SwapPayoutChangedFailure } from '../../domain/orders/swap_payout_changed_failure';
import { SwapQuoteExpiredFailure } from '../../domain/orders/swap_quote_expired_failure';
import { sampleOrder, sampleOutsideSwap, sampleSwapOf } from '../../testing/sample_swaps';
import { SwapScreenSample } from '../../testing/swap_screen_sample';
import { WatchEndedFailure } from '../flow/watch_ended_failure';
import type { UnifiedSwapState } from '../unified_swap_state';
import { SwapDepositView } from './swap_deposit_view';

const nothing = () => {};
const actions = {
  refresh: nothing,
  retry: nothing,
  acceptAmount: nothing,
  newSwap: nothing,
  cancel: nothing,
  done: nothing,
};
const txId = 'f4184fc596403b9d638783cf57adfe4c75c605f6356fbc91338530e9831e9e16';

export default function SwapDeposit({ coin }: GalleryPageProps) {
  // The first swap is paid by the wallet, the second by somebody outside; the view shows different
  // cards for them.
  const [paid, received] = [sampleSwapOf(coin), sampleOutsideSwap(coin)];
  // The swap is "completed" even if the order was refunded or failed: the swap's status says that
  // the order has ended, the order's status says how. The hashes are set in each case, and
  // CompletionCard leaves out the payout hash where the status isn't a success.
  const ended = (swap: UnifiedSwapState, status: SwapOrderStatus) =>
    swap.copyWith({
      status: 'completed',
      order: sampleOrder(swap, { status, payoutHash: txId, depositHash: txId }),
    });
  // The failures below carry amounts to be put into words, so they need the asset in which these
  // are counted.
  const asset = swapFormattingAsset(paid.from);
  const order = sampleOrder(paid);
  const amount = order.amount ?? 0n;
  // Some samples hang on small differences. The changed amount is one smallest unit off, such as
  // 999 against 1000, which shows only if no digit is rounded away. The changed payout was
  // reviewed at twice what arrives now. A deposit that is "leaving" without an id is the one in
  // doubt, while "unsent" with hasFailedOnChain did reach the chain. The swap within Zano has a
  // nativeTxId and no order.
  const samples: Record<string, UnifiedSwapState> = {
    'Being made': paid.copyWith({ status: 'creating' }),
    'Waiting for a deposit from outside': received.copyWith({
      status: 'monitoring',
      order: sampleOrder(received, { depositExtraId: '1234567890' }),
    }),
    'Begun on another device': received.copyWith({
      status: 'monitoring',
      order: sampleOrder(received),
      isMadeHere: false,
      isResumed: true,
    }),
    'Being exchanged': received.copyWith({
      status: 'monitoring',
      order: sampleOrder(received, { status: 'exchanging' }),
    }),
    'The wallet has paid': paid.copyWith({
      status: 'monitoring',
      order: sampleOrder(paid, { status: 'confirming' }),
      deposit: { kind: 'sent', txId },
    }),
    'Nobody knows whether it has paid': paid.copyWith({
      status: 'monitoring',
      order,
      deposit: { kind: 'leaving', txId: '' },
      isResumed: true,
    }),
    'Nobody looks any more': paid.copyWith({
      status: 'monitoring',
      isResumed: true,
      order: sampleOrder(paid, { status: 'sending' }),
      deposit: { kind: 'sent', txId },
      failure: new WatchEndedFailure(),
    }),
    'Not paid': paid.copyWith({ status: 'depositFailed', order, failure: new SwapQuoteExpiredFailure() }),
    'Paid before, for another order': paid.copyWith({
      status: 'depositFailed',
      order,
      failure: new ArrivedPaymentFailure('', txId, true),
    }),
    'Another amount is asked for': paid.copyWith({
      status: 'depositFailed',
      order,
      failure: new SwapDepositAmountChangedFailure(asset, amount - 1n, amount),
    }),
    'Less arrives than was reviewed': paid.copyWith({
      status: 'depositFailed',
      order,
      failure: new SwapPayoutChangedFailure(asset, amount, {
        asset: swapFormattingAsset(paid.to),
        reviewed: 2n * (order.amountTo ?? 0n),
        now: order.amountTo ?? 0n,
      }),
    }),
    'The deposit has failed on its chain': paid.copyWith({
      status: 'depositFailed',
      order,
      deposit: { kind: 'unsent', txId: '', hasFailedOnChain: true },
    }),
    'Not paid when the app ended': paid.copyWith({ status: 'depositFailed', order, isResumed: true }),
    Complete: ended(paid, 'success'),
    Refunded: ended(received, 'refunded'),
    Failed: ended(paid, 'failed'),
    'Within Zano': paid.copyWith({ status: 'completed', nativeTxId: txId }),
  };
  // Object.entries keeps the order in which the names were written, so the page runs from the
  // making of an order to its end.
  return (
    <Samples>
      {Object.entries(samples).map(([title, state]) => (
        <SwapScreenSample key={title} title={title}>
          <SwapDepositView
            state={state}
            actions={actions}
            header={<PushScreenHeader title="Swap" onBack={nothing} />}
          />
        </SwapScreenSample>
      ))}
    </Samples>
  );
}
