/*
 * Lays out the last step before a payment goes: amount, recipient, a warning if the fee outweighs
 * the payment, terms, note and a failure if there is one. All of it is drawn from `state` and its
 * `request`, and what the user does leaves as events through `add`. While the payment is being
 * sent or replanned, going back, confirming and the switch for transparent funds lose their
 * handlers and the note is disabled, so nothing can act on a plan in motion.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { amountText } from '#/core/money/amount_text';
import type { TransferRequest } from '#/core/payments/transfer_request';
import { SendIcon } from '#/design_system/icons/icons';
import { ReviewFailure } from '#/design_system/payment/review_failure';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendRecipientCard } from '#/design_system/payment/send_recipient_card';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { LoadingView } from '#/design_system/views/loading_view';
import { useKnownRecipient } from '#/features/contacts/presentation/use_known_recipient';
import { SendMessages } from '#/l10n/send_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { SendNotice } from '../form/amount/send_notice';
import { SendAssetLogo } from '../send_asset_logo';
import { SendConfirmed, SendEditRequested, SendIncludeTransparentChanged } from '../send_event';
import { isFeeAboveWorth } from '../send_fee_texts';
import { SendHeroAmount } from '../send_hero_amount';
import type { SendScreenProps } from '../send_screen_props';
import { SendNoteField } from './send_note_field';
import styles from './send_review_view.module.css';
import { SendTermsCard } from './send_terms_card';

/** What is about to leave, before it does. */
export function SendReviewView(screen: SendScreenProps) {
  const { request } = screen.state;
  // `Review` is mounted only with a request, so its hooks needn't deal with null. If the request
  // becomes null again, it unmounts and what the note field holds is lost with it; the next mount
  // starts from `state.note`.
  return request ? <Review {...screen} request={request} /> : <LoadingView />;
}

/**
 * The request comes as a property of its own because the null check above narrows its type, while
 * `state.request` stays nullable in here.
 */
function Review({ state, add, request }: SendScreenProps & { request: TransferRequest }) {
  const { coin, failure, replanning, requestUsdValue, resolvedAliasName, status, usdPrices } = state;
  const { amount, asset, destination, fee } = request;
  // For the heading below, whose `tabIndex` of -1 lets code focus it without making it a stop for
  // the Tab key.
  const heading = useStepFocus();
  // May find nobody; then the card gets no name, just the address and an alias if there is one.
  const recipient = useKnownRecipient(destination, coin);
  const isSending = status === 'submitting';
  // Replanning has to block too, or somebody could confirm terms that are still being worked out.
  // The label depends on `isSending` alone, so during a replan the button is busy but keeps its
  // usual text.
  const isBusy = isSending || replanning;
  return (
    <SendStep
      header={
        <PushScreenHeader
          title={SendMessages.reviewTitle}
          onBack={isBusy ? undefined : () => add(new SendEditRequested())}
        />
      }
      bar={
        <SendCtaBar
          label={isSending ? SendMessages.sending : SendMessages.confirm}
          leadingSvg={<SendIcon size={22} />}
          busy={isBusy}
          onPressed={isBusy ? undefined : () => add(new SendConfirmed())}
          viewKey="send_confirm"
        />
      }
    >
      <div className={styles.hero}>
        <h2 ref={heading} className={styles.heading} tabIndex={-1}>
          <AccentFieldLabel text={SendMessages.youAreSending} />
        </h2>
        <SendAssetLogo
          asset={asset}
          coin={coin}
          ringColor="var(--accent-background)"
          badgeKey="send_review_network_badge"
        />
        <div className={styles.amount}>
          <SendHeroAmount
            amount={amount}
            asset={asset}
            className="display-large"
            approx={requestUsdValue === null ? null : sendApproxUsd(requestUsdValue)}
            gap={12}
            viewKey="send_review_amount"
          />
        </div>
      </div>
      <SendRecipientCard
        address={destination}
        alias={resolvedAliasName}
        name={recipient?.label}
        keyPrefix="send_review"
      />
      {isFeeAboveWorth(coin, request, usdPrices) && (
        <div className={styles.notice} data-key="send_review_fee_above_worth">
          <SendNotice text={SendMessages.sendFeeAboveWorth(amountText(fee, nativeAsset(coin)))} />
        </div>
      )}
      <div className={styles.terms}>
        <SendTermsCard
          state={state}
          request={request}
          onIncludeTransparentChanged={
            isBusy ? undefined : (isIncluded) => add(new SendIncludeTransparentChanged({ isIncluded }))
          }
        />
      </div>
      <SendNoteField state={state} add={add} isEnabled={!isBusy} />
      {failure && <ReviewFailure text={failure.localizedMessage()} viewKey="send_review_failure" />}
    </SendStep>
  );
}
