/*
 * Shows the reviewed payment with its recipient, network, arrival and total, and lets the user
 * confirm it or go back to edit. The outer view waits until target, payout and amount are all
 * there, then hands them on as non-null values. Everything else is read from the state on each
 * render, so a balance or price that changes during the review disables the button and brings up
 * the reason. Nothing is sent from here: confirming and editing are events passed to `add`.
 */
import { privatePayAmountText, privatePayNoteText } from '#/core/private_pay/private_pay_texts';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { ClockIcon, SendIcon, ShieldIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { ReviewFailure } from '#/design_system/payment/review_failure';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SendRecipientCard } from '#/design_system/payment/send_recipient_card';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { LoadingView } from '#/design_system/views/loading_view';
import { SendNotice } from '#/features/send/presentation/form/amount/send_notice';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { SendMessages } from '#/l10n/send_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import type { PrivatePayPayout } from '../../domain/private_pay_payout';
import type { PrivatePayTarget } from '../../domain/private_pay_resolution';
import { PrivatePayObstacle } from '../parts/private_pay_obstacle';
import { PrivatePayConfirmed, PrivatePayEditRequested } from '../private_pay_event';
import type { PrivatePayScreenProps } from '../private_pay_screen_props';
import {
  privatePayEtaText,
  privatePayFailureText,
  privatePayNetworkFeeText,
  privatePayNetworkText,
  privatePayTdusdText,
} from '../private_pay_texts';
import styles from './private_pay_review_view.module.css';

/**
 * The parts of the state that can be null there and have been checked by the time Review gets
 * them.
 */
interface ReviewedPayment {
  readonly target: PrivatePayTarget;
  readonly payout: PrivatePayPayout;
  readonly amount: bigint;
}

/**
 * Needs an entry for each PrivatePayNotice; null means that no notice is drawn.
 */
const notices = {
  none: null,
  priceChanged: PrivatePayMessages.priceChanged,
  priceExpired: PrivatePayMessages.priceExpired,
};

/** By the name of the coin. */
const slowPayouts: Readonly<Record<string, string>> = {
  bitcoin: PrivatePayMessages.bitcoinIsSlow,
  monero: PrivatePayMessages.moneroIsSlow,
};

/** What is about to be paid, before it is. */
export function PrivatePayReviewView(screen: PrivatePayScreenProps) {
  // The state's amount is already null for zero or unreadable input, so a payment of nothing ends
  // in the loading view and never reaches Review.
  const { amount, payout, target } = screen.state;
  return target && payout && amount !== null ? (
    <Review {...screen} target={target} payout={payout} amount={amount} />
  ) : (
    <LoadingView />
  );
}

/**
 * Draws the review from values known to be present. The price may still be missing, as it is
 * refreshed while the user reads.
 */
function Review({ state, add, amount, payout, target }: PrivatePayScreenProps & ReviewedPayment) {
  const { canConfirm, currentQuote, notice, payFailure, paying } = state;
  const { asset, mayReceiveMore, network } = payout;
  const heading = useStepFocus();
  // Null as soon as the quote is for another amount or gone. The total then reads as updating, and
  // since the blocker is no longer 'none', the button is disabled as well.
  const cost = currentQuote?.cost ?? null;
  const confirm = () => {
    if (cost !== null) {
      // The event carries the cost that was on the screen when the button was pressed, so what the
      // user agreed to stays known even if the quote in the state is replaced afterwards. The note
      // is made from the payout's asset and amount.
      add(new PrivatePayConfirmed({ note: privatePayNoteText(asset, amount), cost }));
    }
  };
  const noticeText = notices[notice];
  // Undefined for coins that aren't listed, whatever the record's type says, so the check before
  // drawing the notice has to stay.
  const slowText = slowPayouts[network.name];
  // While paying, the back button is taken away, so the payment can't be edited under way. The
  // obstacle needs both conditions: paying alone makes canConfirm false, and without the first
  // check a payment in progress would look blocked. A failed try shows its reason at the end, and
  // the button works again if nothing else stands in the way.
  return (
    <SendStep
      header={
        <PushScreenHeader
          title={PrivatePayMessages.reviewTitle}
          onBack={paying ? undefined : () => add(new PrivatePayEditRequested())}
        />
      }
      bar={
        <SendCtaBar
          // A new total brings a new button, which rests until the total can have been read.
          key={`${cost}`}
          label={paying ? PrivatePayMessages.paying : PrivatePayMessages.confirm}
          leadingSvg={<SendIcon size={22} />}
          busy={paying}
          onPressed={canConfirm ? confirm : undefined}
          viewKey="private_pay_confirm"
        />
      }
    >
      <div className={styles.hero}>
        <h2 ref={heading} className={styles.heading} tabIndex={-1}>
          <AccentFieldLabel text={PrivatePayMessages.youArePaying} />
        </h2>
        <SwapAssetLogo asset={asset} size={56} />
        <div className={styles.amount} data-key="private_pay_review_amount">
          <ScaleDown>
            <bdi>{privatePayAmountText(asset, amount)}</bdi>
          </ScaleDown>
        </div>
        <p className={styles.exact} data-key="private_pay_review_exact">
          {mayReceiveMore ? PrivatePayMessages.theyReceiveMore : PrivatePayMessages.theyReceiveExactly}
        </p>
      </div>
      <div className={styles.cards}>
        <SendRecipientCard address={target.address} keyPrefix="private_pay_review" />
        <Terms payout={payout} cost={cost} etaMinutes={currentQuote?.etaMinutes ?? null} />
      </div>
      {noticeText && (
        <div className={styles.notice}>
          <SendNotice isAnswer text={noticeText} viewKey="private_pay_review_notice" />
        </div>
      )}
      {!paying && !canConfirm && (
        <div className={styles.notice}>
          <PrivatePayObstacle state={state} />
        </div>
      )}
      {slowText && (
        <div className={styles.notice}>
          <SendNotice icon={ClockIcon} text={slowText} viewKey="private_pay_review_slow" />
        </div>
      )}
      <p className={styles.privacy}>
        <ShieldIcon size={14} />
        <span>{PrivatePayMessages.merchantSees}</span>
      </p>
      {payFailure && (
        <ReviewFailure text={privatePayFailureText(payFailure)} viewKey="private_pay_review_failure" />
      )}
    </SendStep>
  );
}

/**
 * Cost and arrival both come from the current quote and are null together while there is none.
 */
interface TermsProps {
  readonly payout: PrivatePayPayout;
  readonly cost: bigint | null;
  readonly etaMinutes: number | null;
}

/**
 * The network row is there throughout, so the card keeps its place while a price is fetched. A
 * missing cost shows as updating rather than as zero, and the network fee in ZANO is named beside
 * the tdUSD cost, not added to it, because they are different coins.
 */
function Terms({ cost, etaMinutes, payout }: TermsProps) {
  // Null for an unknown duration, which drops the whole row; 150 minutes would read as about 3
  // hours.
  const eta = privatePayEtaText(etaMinutes);
  return (
    <SendInfoCard>
      <SendInfoRow label={PrivatePayMessages.network} viewKey="private_pay_review_network">
        <span className={styles.network}>{privatePayNetworkText(payout)}</span>
      </SendInfoRow>
      {eta && (
        <SendInfoRow label={PrivatePayMessages.arrives} viewKey="private_pay_review_arrives">
          {PrivatePayMessages.privatePayArrivesIn(eta)}
        </SendInfoRow>
      )}
      <SendInfoRow label={PrivatePayMessages.youPay} isEmphasized viewKey="private_pay_review_total">
        {cost === null ? (
          PrivatePayMessages.updating
        ) : (
          <>
            <bdi data-key="private_pay_review_cost">{privatePayTdusdText(cost)}</bdi>
            <bdi className={styles.fee}>{SendMessages.sendReviewTotalPlus(privatePayNetworkFeeText())}</bdi>
          </>
        )}
      </SendInfoRow>
    </SendInfoCard>
  );
}
