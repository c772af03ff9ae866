/*
 * Renders a failed load as a placeholder with an error icon and a retry button. `ErrorView` takes
 * a ready text; `ErrorView.fromFailure` asks a `Failure` for its localized message and hands the
 * other props on, so both ways end in the same markup.
 */
import type { Failure } from '#/core/error/failures';
import { ViewMessages } from '#/l10n/view_messages';
import { ErrorCircleIcon } from '../icons/icons';
import { Placeholder } from './placeholder';

interface RetryProps {
  readonly title: string;
  /** Left out: the button is disabled. */
  readonly onRetry?: () => void;
}

export function ErrorView({ title, message, onRetry }: RetryProps & { message: string }) {
  return (
    <Placeholder icon={ErrorCircleIcon} iconColor="var(--error)" title={title} message={message}>
      <button type="button" className="text-button" disabled={!onRetry} data-ripple onClick={onRetry}>
        {ViewMessages.retry}
      </button>
    </Placeholder>
  );
}

/** Says what a failure means for the user: `<ErrorView.fromFailure failure={failure} … />`. */
ErrorView.fromFailure = ({ failure, ...retry }: RetryProps & { failure: Failure }) => (
  <ErrorView {...retry} message={failure.localizedMessage()} />
);
