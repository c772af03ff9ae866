import { ErrorCircleIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { SendMessages } from '#/l10n/send_messages';
import type { SendState } from '../../send_state';
import styles from './recipient_status.module.css';

type RecipientState = Pick<SendState, 'addressError' | 'aliasMessage' | 'aliasStatus' | 'coin'>;

/** Why the recipient can't be paid, or not yet. */
export function RecipientStatus({ state }: { state: RecipientState }) {
  const error = errorOf(state);
  const text = error ?? (state.aliasStatus === 'resolving' ? state.aliasMessage : '');
  return (
    text !== '' && (
      <p
        className={styles.status}
        role={error === null ? 'status' : 'alert'}
        data-key="send_recipient_status"
      >
        <span className={styles.mark}>
          {error === null ? <ProgressCircle size={14} thickness={2} /> : <ErrorCircleIcon size={16} />}
        </span>
        <span>{text}</span>
      </p>
    )
  );
}

function errorOf({ addressError, aliasMessage, aliasStatus, coin }: RecipientState): string | null {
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
