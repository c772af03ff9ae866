import { SendMessages } from '#/l10n/send_messages';
import type { SendConfirmationProgress } from '../../domain/send_confirmation_progress';

const minuteMs = 60_000;

/** How long it takes until nothing undoes the payment. Null while nobody can tell. */
export function settlementText(progress: SendConfirmationProgress, now: Date): string | null {
  const { confirmations, target } = progress;
  if (target <= 0) {
    return null;
  }
  if (confirmations >= target) {
    return SendMessages.fullyConfirmed;
  }
  const remaining = progress.remainingAt(now);
  if (remaining === null) {
    return null;
  }
  if (remaining <= minuteMs / 2) {
    return SendMessages.settlesAnyMoment;
  }
  return remaining < minuteMs
    ? SendMessages.settlesUnderMinute
    : SendMessages.sendSettlesIn(Math.floor(remaining / minuteMs));
}
