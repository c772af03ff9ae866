/*
 * Draws a notice with a text, an optional action and a button to dismiss it. It knows nothing of
 * orders or state: OrderBanner supplies the words and the handlers.
 */
import { IconButton } from '#/design_system/controls/icon_button';
import { ClockIcon, CloseIcon } from '#/design_system/icons/icons';
import { RampMessages } from '#/l10n/ramp_messages';
import styles from './ramp_notice_card.module.css';

interface RampNoticeCardProps {
  readonly text: string;
  /**
   * Label and handler come as one object, so there can't be a button without a label or the
   * reverse.
   */
  readonly action?: { readonly label: string; readonly onPressed: () => void };
  /**
   * Required, because the notice doesn't hide itself: it stays until the caller stops rendering
   * it.
   */
  readonly onDismiss: () => void;
}

/** An order that waits for the user. */
export function RampNoticeCard({ text, action, onDismiss }: RampNoticeCardProps) {
  return (
    <div className={styles.card} role="note" data-key="ramp_order_banner">
      <ClockIcon size={18} className={styles.icon} />
      <div className={styles.content}>
        <p className={styles.text}>{text}</p>
        {action && (
          <button
            type="button"
            className={styles.action}
            data-key="ramp_banner_send_now"
            data-ripple
            onClick={action.onPressed}
          >
            {action.label}
          </button>
        )}
      </div>
      <IconButton
        label={RampMessages.dismissNotice}
        icon={CloseIcon}
        size={18}
        className={styles.dismiss}
        viewKey="ramp_banner_dismiss"
        onPressed={onDismiss}
      />
    </div>
  );
}
