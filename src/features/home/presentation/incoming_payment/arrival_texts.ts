/*
 * Turns the progress of an incoming payment into a title and a body. The phase picks the message,
 * and whether the money is spendable before it is final decides if both goals are named. Waits go
 * through one helper, which turns milliseconds into rounded words.
 */
import type { ArrivalProgress } from '#/core/sync/arrival_progress';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';

interface ArrivalTexts {
  readonly title: string;
  readonly body: string;
}

/** How far an incoming payment is, in words. */
export function arrivalTexts(progress: ArrivalProgress): ArrivalTexts {
  const { phase, spendableAt, finalAt, blocksToFinal, untilSpendable, untilFinal } = progress;
  /** The money can be spent before nothing undoes the payment any more. */
  const isSpendableFirst = spendableAt < finalAt;
  switch (phase) {
    case 'confirming':
      return {
        title: IncomingPaymentMessages.confirming,
        body: isSpendableFirst
          ? IncomingPaymentMessages.walletReceivedSpendableSoonBody(
              spendableAt,
              waitText(untilSpendable),
              finalAt,
              waitText(untilFinal),
            )
          : IncomingPaymentMessages.walletReceivedPendingBody(waitText(untilSpendable)),
      };
    case 'spendable':
      return {
        title: IncomingPaymentMessages.readyToSpend,
        body: IncomingPaymentMessages.walletReceivedSpendableNowBody(blocksToFinal, waitText(untilFinal)),
      };
    // Where both goals fall together there was no earlier spendable phase, so this is the first
    // time that the title can say the money is ready.
    case 'settled':
      return {
        title: isSpendableFirst
          ? IncomingPaymentMessages.fullyConfirmed
          : IncomingPaymentMessages.readyToSpend,
        body: IncomingPaymentMessages.walletReceivedSettledBody(finalAt),
      };
  }
}

/** "in about 7 min" */
function waitText(ms: number): string {
  // Part seconds are dropped first, so 60,900 ms counts as 60 seconds and gives 1 minute, not 2.
  const seconds = Math.trunc(ms / 1000);
  if (seconds < 60) {
    return IncomingPaymentMessages.waitUnderMinute;
  }
  // Rounds up so that the wait isn't understated: 61 seconds are 2 minutes. From 3541 seconds on
  // this gives 60, which moves the text on to hours.
  const minutes = Math.ceil(seconds / 60);
  return minutes < 60
    ? IncomingPaymentMessages.walletReceivedWaitMinutes(minutes)
    : IncomingPaymentMessages.walletReceivedWaitHours(Math.round(minutes / 60));
}
