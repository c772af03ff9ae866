/*
 * Renders the last step before the wallet pays for a swap and turns its one button into an event.
 * `SwapReviewView` waits until the state has a quote, an amount to pay and an amount to receive,
 * and shows a loading view in the same frame until then. `Review` gets these as props that can't
 * be null and lays out the pair, the destination, the terms, the notes and a failure. Neither
 * keeps the swap's data: it comes in as `state`, and decisions leave through `add`.
 */
import type { ReactNode } from 'react';
import { SwapRoute } from '#/core/swaps/swap_route';
import { InfoIcon, LockIcon, TrendingUpIcon } from '#/design_system/icons/icons';
import { ReviewFailure } from '#/design_system/payment/review_failure';
import { SendRecipientCard } from '#/design_system/payment/send_recipient_card';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { LoadingView } from '#/design_system/views/loading_view';
import { useKnownRecipient } from '#/features/contacts/presentation/use_known_recipient';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { BridgeDepositBelowMarketFailure } from '../../domain/bridge/bridge_deposit_failures';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { moonPayProviderId } from '../../domain/swap_provider_rules';
import { swapFailureMessage } from '../failures/swap_failure_message';
import { SwapCtaBar } from '../parts/swap_cta_bar';
import type { SwapScreenProps } from '../swap_screen_props';
import { SwapSummaryCard } from '../swap_summary_card';
import { UnifiedSwapBelowMarketAccepted, UnifiedSwapConfirmed } from '../unified_swap_event';
import { MoonPayTerms } from './moon_pay_terms';
import { ReviewNote } from './review_note';
import { SwapPair } from './swap_pair';
import styles from './swap_review_view.module.css';
import { SwapTermsCard } from './swap_terms_card';

interface SwapReviewViewProps extends SwapScreenProps {
  readonly header: ReactNode;
}

/** The last look at a swap that the wallet pays for. */
export function SwapReviewView(screen: SwapReviewViewProps) {
  const { amountAtomic: amount, selectedQuote: quote } = screen.state;
  // A missing quote and a quote that names no amount both end up as null here, so one check below
  // covers them.
  const received = quote?.amountTo ?? null;
  // The amounts are compared with null and not tested for truth, because `0n` is falsy and a zero
  // would otherwise look like something still loading.
  return quote && received !== null && amount !== null ? (
    <Review {...screen} quote={quote} amount={amount} received={received} />
  ) : (
    <SendStep header={screen.header}>
      <LoadingView />
    </SendStep>
  );
}

interface ReviewProps extends SwapReviewViewProps {
  readonly quote: ProviderQuote;
  /**
   * What is paid, in atomic units of `from`. The null check has been made by `SwapReviewView`.
   */
  readonly amount: bigint;
  /**
   * The quote's `amountTo`, counted in units of the asset `to`.
   */
  readonly received: bigint;
}

function Review({ state, add, header, quote, amount, received }: ReviewProps) {
  const { canConfirm, coin, depositFeeShare, failure, from, status, to } = state;
  // Goes to the heading, whose `tabIndex` of -1 lets code focus it without making it a stop for
  // the Tab key.
  const heading = useStepFocus();
  // Trimmed once, so that the contact lookup and the card below work with the same text.
  const destination = state.destinationAddress.trim();
  // Called even when the swap stays in this wallet and no name is shown, since hooks must run in
  // the same order on every render.
  const recipient = useKnownRecipient(destination, SwapRoute.walletCoinFor(to));
  const isBusy = status === 'confirming';
  // Decides both the button's label and its event, so that what the user reads and what is sent
  // can't drift apart. It also narrows `failure`, which makes `bridgeValue` readable below.
  const isBelowMarket = failure instanceof BridgeDepositBelowMarketFailure;
  // Accepting carries the very value that the user has read, for example 960 where the market
  // gives 1000. The event thus says what was agreed to and isn't a bare yes to whatever the bridge
  // may offer later.
  const confirm = () =>
    add(
      isBelowMarket
        ? new UnifiedSwapBelowMarketAccepted({ amount: failure.bridgeValue })
        : new UnifiedSwapConfirmed(),
    );
  // Without a handler the button is disabled, which is how a second press is kept out while the
  // first is being confirmed. The destination card appears only when the swap pays out to an
  // address; otherwise the terms card names this wallet. The fee note needs a known share as well
  // as the flag, and 0.015 reads "1.5%" in it.
  return (
    <SendStep
      header={header}
      bar={
        <SwapCtaBar
          label={isBelowMarket ? SwapReviewMessages.depositAnyway : SwapReviewMessages.confirm}
          busy={isBusy}
          syncing={!state.isSyncSettled}
          viewKey="swap_confirm"
          onPressed={canConfirm && !isBusy ? confirm : undefined}
        />
      }
    >
      <h2 ref={heading} className={styles.heading} tabIndex={-1}>
        <AccentFieldLabel text={SwapReviewMessages.youAreSwapping} />
      </h2>
      <SwapPair
        paid={{
          asset: from,
          amount,
          value: state.usdValueOf(amount, from),
          namesNetwork: state.namesNetwork(from),
        }}
        received={{
          asset: to,
          amount: received,
          value: state.toUsdValue,
          namesNetwork: state.namesNetwork(to),
        }}
      />
      {state.paysOut && (
        <div className={styles.card} data-key="swap_review_destination">
          <SendRecipientCard address={destination} name={recipient?.label} keyPrefix="swap_review" />
        </div>
      )}
      <div className={styles.card}>
        <SwapTermsCard state={state} quote={quote} />
      </div>
      {state.depositFeeIsHigh && depositFeeShare !== null && (
        <ReviewNote icon={InfoIcon} isWarning viewKey="swap_review_deposit_fee_note">
          {SwapReviewMessages.xSwapDepositFeeHigh(SwapSummaryCard.formatFeeShare(depositFeeShare))}
        </ReviewNote>
      )}
      <ReviewNote icon={quote.isFloating ? TrendingUpIcon : LockIcon}>
        {quote.isFloating ? SwapFormMessages.finalAmountFollowsMarket : SwapFormMessages.exactAmount}
      </ReviewNote>
      {quote.provider === moonPayProviderId && (
        <MoonPayTerms
          owner="Swap"
          text={SwapReviewMessages.moonPayTerms}
          linkText={SwapReviewMessages.moonPayTermsLink}
          page="swap_terms_of_use"
          viewKey="swap_review_moonpay_terms"
        />
      )}
      {failure && <ReviewFailure text={swapFailureMessage(failure, coin)} viewKey="swap_review_failure" />}
    </SendStep>
  );
}
