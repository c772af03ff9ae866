import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type {
  SolanaAssetChange,
  SolanaTransactionReview,
} from '../../../solana/review/solana_transaction_review';
import { TokenAmount } from '../token_amount';
import { ChangeRow, knownFirst } from './solana_review_rows';
import { solanaTickerOf } from './solana_ticker_of';
import styles from './solana_transaction_view.module.css';

/**
 * What several transactions take together. The page has put them in their order: the last of twenty can cost a thousand times
 * as much as those that people see at first.
 */
export function SolanaTotals({ reviews }: { readonly reviews: readonly SolanaTransactionReview[] }) {
  const sends = knownFirst(totalsOf(reviews.flatMap((review) => review.sends)));
  const allowances = reviews.flatMap(({ approvals }) => approvals).filter(({ unlimited }) => !unlimited);
  return (
    sends.length + allowances.length > 0 && (
      <section className={styles.transaction}>
        <h3 className={styles.heading}>{AccountDappMessages.total}</h3>
        <SendInfoCard>
          {sends.map((change, index) => (
            <ChangeRow
              key={change.mint}
              label={DappMessages.send}
              change={change}
              viewKey={`solana_tx_total_${index}`}
            />
          ))}
          {allowances.map((approval, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
            <SendInfoRow key={index} label={AccountDappMessages.allowance} isEmphasized>
              <TokenAmount
                {...approval}
                ticker={solanaTickerOf(approval) ?? AccountDappMessages.unknownToken}
              />
            </SendInfoRow>
          ))}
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
