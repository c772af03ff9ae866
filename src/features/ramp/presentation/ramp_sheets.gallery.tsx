/*
 * Renders the deposit sheet, the asset list and the order list from sample data, one sample for
 * each look they can take. The gallery's coin is first turned into one that is traded, and all
 * samples are built from that coin. The local helpers `deposit` and `ordersOf` close over it, and
 * the callbacks do nothing, so a tap leaves a sample as it is.
 */
import type { ReactNode } from 'react';
import { NetworkFailure } from '#/core/error/failures';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { SwapSheet } from '#/features/swap/presentation/parts/swap_sheet';
import type { RampOrderRecord } from '../domain/ramp_order_record';
import type { SellDepositDraft } from '../domain/sell/sell_deposit_draft';
import { sampleRampOrder, sampleRampState, sampleSellDeposit, tradedCoin } from '../testing/sample_ramp';
import { SellDepositView } from './deposit/sell_deposit_view';
import { RampAssets } from './form/show_ramp_asset_sheet';
import { RampOrders } from './orders/ramp_orders';

const nothing = () => {};
/**
 * The negative side margins pull the content 20px past the edges of the sample on both sides.
 */
const low = { display: 'grid', margin: '0 -20px' } as const;
const high = { display: 'flex', margin: '0 -20px' } as const;

/**
 * Twelve copies of a sentence of 67 characters give about 800, enough to show how a very long
 * reason wraps.
 */
const wordyReason = 'The bank has refused the payment and asks the customer to call it. '.repeat(12);

/** Whatever opens above the form. */
export default function RampSheets({ coin: phoneCoin }: GalleryPageProps) {
  const coin = tradedCoin(phoneCoin);
  const { balances, offeredAssets, selected } = sampleRampState(coin);
  const draft = sampleSellDeposit(coin);
  const uncompared = sampleSellDeposit(coin, { isAddressCompared: false });
  // Without `more` the sheet is idle: nothing is being sent and there is no failure. `isOffline`
  // puts a `NetworkFailure` into it, as after a payment that didn't get through.
  const deposit = (
    title: string,
    shown: SellDepositDraft,
    more: { isSending?: boolean; isOffline?: boolean } = {},
  ) => (
    <Sample title={title}>
      <div style={low}>
        <SellDepositView
          draft={shown}
          coin={coin}
          isSending={more.isSending ?? false}
          failure={more.isOffline ? new NetworkFailure('') : null}
          onConfirm={nothing}
        />
      </div>
    </Sample>
  );
  return (
    <Samples>
      {deposit('The coins of a sale', draft)}
      {deposit('The same, nobody has compared the address', uncompared.copyWith({ pending: null }))}
      {deposit('On its way', draft, { isSending: true })}
      {deposit('Not sent', draft, { isOffline: true })}
      <Sample title="Assets">
        <div style={low}>
          <RampAssets
            assets={offeredAssets}
            balances={balances}
            selectedId={selected?.id ?? null}
            onPick={nothing}
          />
        </div>
      </Sample>
      <OrdersSample>
        <RampOrders state={sampleRampState(coin, { orders: ordersOf() })} add={nothing} />
      </OrdersSample>
    </Samples>
  );

  // A function declaration is hoisted, so the JSX above can call it although it stands after the
  // `return`.
  function ordersOf(): readonly RampOrderRecord[] {
    // Each entry names only what differs from the sample order, and `{}` is that order unchanged.
    // The last one combines an amount that is no number, an asset id of 'gone' and the long
    // reason.
    const orders: Partial<RampOrderRecord>[] = [
      {},
      { depositMismatch: true },
      { depositTxId: '?', fiatAmount: '1250.5' },
      { depositTxId: 'a1b2', fiat: 'chf', fiatAmount: '1250' },
      { state: 'requoteRequired', fiat: 'jpy', fiatAmount: '185000', quoteExpiresAt: 1_800_000_000_000 },
      { flow: 'buy', amount: '250', state: null },
      { flow: 'buy', amount: '250', fiat: 'jpy', state: 'awaitingPayment' },
      { flow: 'buy', amount: '1000000', fiat: 'chf', cryptoAmount: '12345.678901', state: 'processing' },
      { flow: 'buy', amount: '250', cryptoAmount: '0.0042', state: 'completed' },
      { state: 'failed', failureReason: 'The deposit came too late.' },
      {
        state: 'failed',
        amount: 'unreadable',
        assetId: 'gone',
        code: 'usdt_sol',
        failureReason: wordyReason,
      },
    ];
    // The index becomes the id, '0' to '10' for these eleven, so no two orders share one. It comes
    // after the spread and would win over an id in an entry.
    return orders.map((order, index) =>
      sampleRampOrder(coin, { ...order, externalTransactionId: `${index}` }),
    );
  }
}

function OrdersSample({ children }: { children: ReactNode }) {
  return (
    <Sample title="Orders">
      <div style={high}>
        <SwapSheet title="MoonPay orders" onClose={nothing}>
          {children}
        </SwapSheet>
      </div>
    </Sample>
  );
}
