/*
 * Shows at most one line about the recipient: an error with its icon, or the progress of looking
 * up an alias. With neither, no line is drawn. Only an error is an alert; progress is announced
 * separately with a fixed text.
 */
import { ErrorCircleIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { Spoken } from '#/design_system/views/spoken';
import { SendMessages } from '#/l10n/send_messages';
import { ViewMessages } from '#/l10n/view_messages';
import type { SendState } from '../../send_state';
import styles from './recipient_status.module.css';

type RecipientState = Pick<SendState, 'addressError' | 'aliasMessage' | 'aliasStatus' | 'coin'>;

/** Why the recipient can't be paid, or not yet. */
export function RecipientStatus({ state }: { state: RecipientState }) {
  const error = errorOf(state);
  // An address error hides the progress, even if the alias is still being looked up.
  const isResolving = error === null && state.aliasStatus === 'resolving';
  // aliasMessage serves two ends: progress while resolving, and the reason once the alias is
  // invalid. In other states it is not shown.
  const text = error ?? (isResolving ? state.aliasMessage : '');
  return (
    <>
      {/* The line itself holds what is being typed, and would be read out anew with each letter. */}
      <Spoken text={isResolving ? ViewMessages.loading : ''} />
      {text !== '' && (
        <p
          className={styles.status}
          role={error === null ? undefined : 'alert'}
          data-key="send_recipient_status"
        >
          <span className={styles.mark}>
            {error === null ? <ProgressCircle size={14} thickness={2} /> : <ErrorCircleIcon size={16} />}
          </span>
          <span>{text}</span>
        </p>
      )}
    </>
  );
}

function errorOf({ addressError, aliasMessage, aliasStatus, coin }: RecipientState): string | null {
  // Address errors go first; without one of these three, the alias decides.
  switch (addressError) {
    case 'invalid':
      return SendMessages.sendAddressErrorInvalid(coin.displayName);
    case 'gatewayDisabled':
      return SendMessages.gatewayDisabled;
    case 'legacyAddress':
      return SendMessages.legacyAddress;
  }
  return aliasStatus === 'invalid' ? aliasMessage : null;
}
