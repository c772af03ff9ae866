/*
 * Puts the content of an order screen into a payment step and its buttons into the bar below.
 * Callers describe the buttons as data, and the frame picks the control for each and sets them
 * side by side or stacked.
 */
import type { ReactNode } from 'react';
import { GlassButton } from '#/design_system/controls/glass_button';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { SendStep } from '#/design_system/payment/send_step';
import { useUnreadButtons } from '#/design_system/payment/use_unread_taps';
import styles from './swap_order_frame.module.css';

export interface OrderButton {
  readonly label: string;
  readonly viewKey: string;
  /** The one that most people want. */
  readonly isMain?: boolean;
  /**
   * Left out when the button should be seen but has nothing to do at the moment.
   */
  readonly onPressed?: () => void;
}

interface SwapOrderFrameProps {
  readonly header: ReactNode;
  readonly buttons: readonly OrderButton[];
  /** One below the other. */
  readonly isStacked?: boolean;
  readonly children: ReactNode;
}

/** What is known, and below it what can be done. */
export function SwapOrderFrame({ header, buttons, isStacked = false, children }: SwapOrderFrameProps) {
  // isMain is split off because it only picks the control and must not reach it as a prop. viewKey
  // doubles as the React key, so two buttons in one row may not share it.
  const row = buttons.map(({ isMain, ...button }) =>
    isMain ? (
      <ZareriCtaButton key={button.viewKey} {...button} />
    ) : (
      <GlassButton key={button.viewKey} {...button} variant="secondary" />
    ),
  );
  const unread = useUnreadButtons();
  return (
    <SendStep
      header={header}
      bar={
        <div ref={guardTaps} className={styles.bar} data-lower-bar>
          <div {...unread}>
            {isStacked ? <div className={styles.stack}>{row}</div> : <SideBySide>{row}</SideBySide>}
          </div>
        </div>
      }
    >
      <div className={styles.content}>{children}</div>
    </SendStep>
  );
}
