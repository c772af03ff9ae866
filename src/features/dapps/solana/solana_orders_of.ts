import { type PageOrder, paymentOrder } from '../frame/approved_payments';
import type { ReviewedTransaction } from './review_for_page';
import { solanaPartyIn } from './signed_for_pages';
import type { SolanaCall } from './solana_dapp_wallet';

/** What they cost, and may cost later. The fee for a trade is the same each time, and makes no two of them alike. */
export function solanaOrdersOf(
  reviewed: readonly ReviewedTransaction[],
  call: Pick<SolanaCall, 'address' | 'origin'>,
): readonly PageOrder[] {
  return reviewed.flatMap(({ bytes, review: { approvals, sends, taken } }) => [
    ...(taken.length > 0 ? taken : sends).map(({ amount, mint }) =>
      paymentOrder(call, { asset: mint ?? 'SOL', payee: solanaPartyIn(bytes), amount }),
    ),
    ...approvals.map(({ amount, delegate: payee, mint }) =>
      paymentOrder(call, { asset: mint ?? '', payee, amount, kind: 'allowance' }),
    ),
  ]);
}
