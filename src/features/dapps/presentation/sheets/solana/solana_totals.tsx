import type { ReactNode } from 'react';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type {
  SolanaAssetChange,
  SolanaTransactionReview,
} from '../../../solana/review/solana_transaction_review';
import { TokenAmount } from '../token_amount';
import { knownFirst, largestFirst, withSendRow } from './solana_review_rows';
import { solanaTickerOf } from './solana_ticker_of';
import styles from './solana_transaction_view.module.css';

interface SolanaTotalsProps {
  readonly reviews: readonly SolanaTransactionReview[];
  /** Rows that stand first, or nothing. */
  readonly children: ReactNode;
}

/**
 * What several transactions take together. The page has put them in their order: the last of twenty can cost a thousand times
 * as much as those that people see at first.
 */
export function SolanaTotals({ children, reviews }: SolanaTotalsProps) {
  const sends = knownFirst(totalsOf(reviews.flatMap((review) => review.sends)));
  const allowances = reviews.flatMap(({ approvals }) => approvals).filter(({ unlimited }) => !unlimited);
  const costs = [
    ...sends.map((change, index) => withSendRow(change, `solana_tx_total_${index}`)),
    ...largestFirst(allowances).map((approval, index) => ({
      ...approval,
      row: (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
        <SendInfoRow key={`allowance ${index}`} label={AccountDappMessages.allowance} isEmphasized>
          <TokenAmount {...approval} ticker={solanaTickerOf(approval) ?? AccountDappMessages.unknownToken} />
        </SendInfoRow>
      ),
    })),
  ];
  return (
    (costs.length > 0 || children) && (
      <section className={styles.transaction}>
        <h3 className={styles.heading}>{AccountDappMessages.total}</h3>
        <SendInfoCard>
          {children}
          {knownFirst(costs).map(({ row }) => row)}
        </SendInfoCard>
      </section>
    )
  );
}

/** One for each asset. */
function totalsOf(changes: readonly SolanaAssetChange[]): readonly SolanaAssetChange[] {
  const totals = new Map<string | null, SolanaAssetChange>();
  for (const change of changes) {
    const { amount = 0n } = totals.get(change.mint) ?? {};
    totals.set(change.mint, { ...change, amount: amount + change.amount });
  }
  return [...totals.values()];
}
