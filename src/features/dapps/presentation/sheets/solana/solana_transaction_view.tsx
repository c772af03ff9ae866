/*
 * Draws the sheet on which one or several Solana transactions are approved at once. Fees and
 * accounts for others are first added up over all reviews, because the sums decide what moves to
 * the top and whether a section may say that nothing changes. A single review puts its rows
 * straight into the main card. Several get a total first and then a section each. Warnings come
 * before both, so that nobody has to reach the last transaction to learn of them.
 */
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import { largestDeposit } from '../../../solana/review/account_setup_in';
import type { SolanaTransactionReview } from '../../../solana/review/solana_transaction_review';
import type { SolanaTransactionApproval } from '../../../solana/solana_requests';
import { DappApprovalView } from '../dapp_approval_view';
import { DappNote } from '../dapp_note';
import { DappWarning } from '../dapp_warning';
import type { RequestViewProps } from '../request_view_props';
import { SolAmount } from './sol_amount';
import { hasChanges, isBlind, SolanaReviewRows, SolanaWarnings } from './solana_review_rows';
import { SolanaTotals } from './solana_totals';
import styles from './solana_transaction_view.module.css';

/** Honest trades and payments open one or two accounts for others. */
const noticedAccounts = 3;
/** In lamports. The page sets it: what is above the usual goes to whoever writes the block, who can be its friend. */
const noticedFee = 10_000_000n;

/** What one or more transactions do to the wallet, all of them approved at once. */
export function SolanaTransactionView({ request, ...view }: RequestViewProps<SolanaTransactionApproval>) {
  const { earlier, requester, reviews } = request;
  // Undefined for an empty list, which is why the rows and `noteOf` check for it. It is used only
  // when there is exactly one review.
  const [first] = reviews;
  const isOne = reviews.length === 1;
  // Added up over all reviews, so that accounts spread thinly over many transactions still count:
  // 1 and 2 make 3, which reaches the limit.
  const accounts = reviews.reduce((sum, { roomForOthers }) => sum + roomForOthers, 0);
  const mayCostMore = accounts >= noticedAccounts;
  // Null fees drop out, but a fee of `0n` stays, since `??` looks for null only. An empty list
  // therefore means that no review has a fee, and the row says that the site pays.
  const fees = reviews.flatMap(({ fee }) => fee ?? []);
  const totalFee = fees.reduce((sum, fee) => sum + fee, 0n);
  // The sum counts, not the single fee: two of 6,000,000 lamports are dear together.
  const isDear = totalFee >= noticedFee;
  // Made once and placed once: in `dear` when it is high, else below the other rows. `dear` has to
  // be false, not an empty fragment, when it has nothing to show, because `SolanaTotals` draws its
  // card for any truthy children.
  const fee = (
    <SendInfoRow label={DappMessages.networkFee} isEmphasized={isDear} viewKey="solana_tx_fee">
      {fees.length > 0 ? <SolAmount lamports={totalFee} /> : SolanaDappMessages.paidBySite}
    </SendInfoRow>
  );
  /** Stands above all that a page can have there. */
  const dear = (isDear || mayCostMore) && (
    <>
      {isDear && fee}
      {mayCostMore && (
        <SendInfoRow label={SolanaDappMessages.roomForOthers} viewKey="solana_tx_room_for_others">
          {`${SolanaDappMessages.upTo} `}
          <SolAmount lamports={BigInt(accounts) * largestDeposit} />
        </SendInfoRow>
      )}
    </>
  );
  // At most one note for each review. Being untried comes first, because empty lists in such a
  // review don't prove that nothing changes.
  const noteOf = (review: SolanaTransactionReview | undefined, place: number) => {
    if (review?.isUntried) {
      const text = review.usesUnknownProgram ? SolanaDappMessages.needsEarlier : SolanaDappMessages.untried;
      return <DappNote text={text} viewKey={`solana_tx_untried_${place}`} />;
    }
    // `mayCostMore` and `isDear` come from all reviews together, so one dear fee takes this note
    // away from every section, also from those that cost nothing.
    return (
      review &&
      !hasChanges(review) &&
      !review.usesUnknownProgram && // It can behave well in a trial only.
      !mayCostMore &&
      !isDear && <DappNote text={SolanaDappMessages.noChanges} viewKey={`solana_tx_no_changes_${place}`} />
    );
  };
  return (
    <DappApprovalView
      {...view}
      title={SolanaDappMessages.xBrowserSolanaTxTitle(reviews.length)}
      requester={requester}
      bodyFor={DappMessages.xBrowserSpendBody}
      network={SolanaDappMessages.network}
      rows={
        <>
          {isOne && first && (
            <>
              {dear}
              <SolanaReviewRows review={first} place={0} />
            </>
          )}
          {!isDear && fee}
        </>
      }
      addition={
        reviews.some(({ isUntried }) => !isUntried) && <DappNote text={SolanaDappMessages.simulated} />
      }
      approveLabel={DappMessages.approve}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix="solana_tx"
    >
      {reviews.some(isBlind) && (
        <DappWarning
          kind="danger"
          text={SolanaDappMessages.untriedUnseen}
          viewKey="solana_tx_untried_unseen"
        />
      )}
      {earlier && (
        <DappWarning
          kind="note"
          text={earlier === 'open' ? SolanaDappMessages.signedBefore : DappMessages.approvedBefore}
          viewKey="solana_tx_signed_before"
        />
      )}
      {canPayForNothing(reviews) && (
        <DappWarning kind="note" text={SolanaDappMessages.separate} viewKey="solana_tx_separate" />
      )}
      <SolanaWarnings reviews={reviews} requester={requester} />
      {!isOne && <SolanaTotals reviews={reviews}>{dear}</SolanaTotals>}
      {isOne
        ? noteOf(first, 0)
        : reviews.map((review, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they never change
            <section key={place} className={styles.transaction}>
              <h3 className={styles.heading}>
                {SolanaDappMessages.transactionOf(place + 1, reviews.length)}
              </h3>
              {noteOf(review, place)}
              {(hasChanges(review) || review.memos.length > 0) && (
                <SendInfoCard>
                  <SolanaReviewRows review={review} place={place} />
                </SendInfoCard>
              )}
            </section>
          ))}
    </DappApprovalView>
  );
}

/** Whether one costs something, and another one brings something, or may do so. */
function canPayForNothing(reviews: readonly SolanaTransactionReview[]): boolean {
  // Two different reviews are needed, hence the comparison of places: a lone trade gives false,
  // two trades give true. Fees and account setup don't count as paying. An untried review counts
  // as one that may bring something.
  return reviews.some(
    ({ approvals, sends }, paying) =>
      sends.length + approvals.length > 0 &&
      reviews.some(
        ({ isUntried, receives }, place) => place !== paying && (isUntried || receives.length > 0),
      ),
  );
}
