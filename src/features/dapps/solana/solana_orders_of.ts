import { type PageOrder, paymentOrder } from '../frame/approved_payments';
import type { SolanaTransactionReview } from './review/solana_transaction_review';
import type { SolanaCall } from './solana_dapp_wallet';

type Asker = Pick<SolanaCall, 'address' | 'origin'>;
type Review = Pick<SolanaTransactionReview, 'approvals' | 'payees' | 'receives' | 'sends' | 'taken'>;

/** What they cost, and may cost later. */
export function solanaOrdersOf(
  reviewed: readonly { readonly review: Review }[],
  call: Asker,
): readonly PageOrder[] {
  return reviewed.flatMap(({ review }) => [
    ...paymentsIn(review, call),
    ...tradesIn(review, call),
    ...review.approvals.map(({ amount, delegate: payee, mint }) =>
      paymentOrder(call, { asset: mint ?? '', payee, amount, kind: 'allowance' }),
    ),
  ]);
}

/** Without a small fee for the site, which is the same each time. */
function paymentsIn({ payees }: Review, call: Asker): readonly PageOrder[] {
  return payees
    .filter(({ amount, mint }) =>
      payees.every((other) => other.mint !== mint || 10n * amount >= other.amount),
    )
    .map(({ address: payee, amount, mint }) => paymentOrder(call, { asset: mint ?? 'SOL', payee, amount }));
}

/** People trade several times within minutes. Who gets nothing for it pays. */
function tradesIn({ payees, receives, sends, taken }: Review, call: Asker): readonly PageOrder[] {
  return (taken.length + payees.length > 0 ? taken : sends).map(({ amount, mint }) => {
    const order = paymentOrder(call, { asset: mint ?? 'SOL', payee: call.origin, amount });
    return receives.length > 0 ? { ...order, coin: undefined } : order;
  });
}
