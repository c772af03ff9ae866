import { type PageOrder, paymentOrder } from '../frame/approved_payments';
import type { SolanaTransactionReview } from './review/solana_transaction_review';
import type { ReviewedTransaction } from './review_for_page';
import type { SolanaCall } from './solana_dapp_wallet';

type Asker = Pick<SolanaCall, 'address' | 'origin'>;

/** What they cost, and may cost later. */
export function solanaOrdersOf(reviewed: readonly ReviewedTransaction[], call: Asker): readonly PageOrder[] {
  return reviewed.flatMap(({ review }) => [
    ...(review.payees.length > 0 ? paymentsIn(review, call) : tradesIn(review, call)),
    ...review.approvals.map(({ amount, delegate: payee, mint }) =>
      paymentOrder(call, { asset: mint ?? '', payee, amount, kind: 'allowance' }),
    ),
  ]);
}

/** Without a small fee for the site, which is the same each time. */
function paymentsIn({ payees }: SolanaTransactionReview, call: Asker): readonly PageOrder[] {
  return payees
    .filter(({ amount, mint }) =>
      payees.every((other) => other.mint !== mint || 10n * amount >= other.amount),
    )
    .map(({ address: payee, amount, mint }) => paymentOrder(call, { asset: mint ?? 'SOL', payee, amount }));
}

/** People trade several times within minutes. */
function tradesIn({ sends, taken }: SolanaTransactionReview, call: Asker): readonly PageOrder[] {
  return (taken.length > 0 ? taken : sends).map(({ amount, mint }) => ({
    ...paymentOrder(call, { asset: mint ?? 'SOL', payee: call.origin, amount }),
    coin: undefined,
  }));
}
