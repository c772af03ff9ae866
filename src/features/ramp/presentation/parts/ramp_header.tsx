/*
 * Heads the screen with a title for the current flow, a way back and, once there are orders, a
 * button that opens them.
 */
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { ReceiptIcon } from '#/design_system/icons/icons';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { RampMessages } from '#/l10n/ramp_messages';
import type { RampState } from '../state/ramp_state';
import styles from './ramp_header.module.css';

interface RampHeaderProps {
  readonly state: RampState;
  readonly onShowOrders: () => void;
  readonly onBack: () => void;
}

/** A dot on the orders says that one of them waits for the user. */
export function RampHeader({ state, onShowOrders, onBack }: RampHeaderProps) {
  // The flow serves as the key of the title in RampMessages, so each flow needs a message of the
  // same name. Without orders the button is gone and the dot with it, as data-news sits on its
  // wrapper.
  const { bannerOrder, flow, orders } = state;
  return (
    <PushScreenHeader
      title={RampMessages[flow]}
      onBack={onBack}
      trailing={
        orders.length > 0 && (
          <div className={styles.orders} data-news={bannerOrder !== null}>
            <HeaderCircleButton
              semanticLabel={RampMessages.orders}
              viewKey="ramp_orders_open"
              onTap={onShowOrders}
            >
              <ReceiptIcon size={20} className={styles.icon} />
            </HeaderCircleButton>
          </div>
        )
      }
    />
  );
}
