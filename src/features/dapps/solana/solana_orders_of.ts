import { type PageOrder, paymentOrder } from '../frame/approved_payments';
import type { SolanaAssetChange, SolanaTransactionReview } from './review/solana_transaction_review';
import type { SolanaCall } from './solana_dapp_wallet';

type Asker = Pick<SolanaCall, 'address' | 'origin'>;
type Review = Pick<SolanaTransactionReview, 'approvals' | 'payees' | 'receives' | 'sends' | 'taken'>;

/** In lamports. So little SOL beside something else is a fee or a deposit, which is the same each time. */
const largestFee = 10_000_000n;

/** What they cost, and may cost later. */
export function solanaOrdersOf(
  reviewed: readonly { readonly review: Review }[],
  call: Asker,
): readonly PageOrder[] {
  return reviewed.flatMap(({ review }) => [
    ...paymentsIn(review, call),
    ...review.approvals.map(({ amount, delegate: payee, mint }) =>
      paymentOrder(call, { asset: mint ?? '', payee, amount, kind: 'allowance' }),
    ),
  ]);
}

function paymentsIn({ payees, receives, sends, taken }: Review, call: Asker): readonly PageOrder[] {
  const costs = [
    ...payees.map((change) => ({ ...change, payee: change.address, isTrade: false })),
    // Without payees it is all that goes, whoever gets it.
    ...(payees.length > 0 ? taken : sends).map((change) => ({
      ...change,
      payee: call.origin,
      isTrade: receives.length > 0,
    })),
  ];
  const isFee = ({ amount, mint }: Pick<SolanaAssetChange, 'amount' | 'mint'>) =>
    costs.some((other) =>
      other.mint === mint ? 10n * amount < other.amount : mint === null && amount < largestFee,
    );
  return costs
    .filter((cost) => !isFee(cost))
    .map(({ amount, isTrade, mint, payee }) =>
      paymentOrder(call, { asset: mint ?? 'SOL', payee, amount, kind: isTrade ? 'trade' : 'payment' }),
    );
}
