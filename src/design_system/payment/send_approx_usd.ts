/*
 * Turns dollars into display text, with rounding left to the formatter and wording to the
 * messages.
 */
import { FiatFormatter } from '#/core/money/fiat_formatter';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import { SendMessages } from '#/l10n/send_messages';

const cent = 0.01;

/** "≈ $12.30", or "< $0.01" for what would read as nothing. */
export function sendApproxUsd(dollars: number): string {
  // 0.004 takes the first branch, but exactly 0 the second.
  return FiatFormatter.roundsToZero(dollars)
    ? SendMessages.sendReviewUnderCent(FiatFormatter.usd(cent))
    : IncomingPaymentMessages.walletReceivedApprox(FiatFormatter.usd(dollars));
}
