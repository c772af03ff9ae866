import { type Failure, NetworkFailure, ServerFailure, WordedFailure } from '#/core/error/failures';
import { TransactionFailure } from '#/core/error/transaction_errors';
import { withoutControlCharacters } from '#/core/utils/without_control_characters';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';

/** Their message is written for people, or is a server's own refusal. Others have a sentence of their kind. */
const inOwnWords = [WordedFailure, ServerFailure, NetworkFailure, TransactionFailure];

const longestRefusal = 300;

/** What the form says about a swap that didn't get further. */
export function quoteErrorOf(failure: Failure): string {
  return inOwnWords.some((kind) => failure instanceof kind)
    ? readableRefusal(`${failure.message}`) || SwapFailureMessages.notStarted
    : failure.localizedMessage();
}

/** A stranger's text, which can have any length. */
export function readableRefusal(text: string): string {
  const start = withoutControlCharacters(text.slice(0, 4 * longestRefusal)).trim();
  return start.length > longestRefusal ? `${start.slice(0, longestRefusal - 1).trimEnd()}…` : start;
}
