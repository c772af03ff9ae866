/*
 * Draws the shield button that shows whether private payments are on; it keeps no state, so the
 * caller has to pass the new isOn after a tap.
 */
import { ShieldIcon } from '#/design_system/icons/icons';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import styles from './private_pay_switch.module.css';

interface PrivatePaySwitchProps {
  readonly isOn: boolean;
  /** Left out: not now. */
  readonly onTap?: () => void;
}

/** Stands in the header of both ways to pay. */
export function PrivatePaySwitch({ isOn, onTap }: PrivatePaySwitchProps) {
  // Without onTap the button is disabled but still visible, and it goes on telling screen readers
  // whether it is on.
  return (
    <button
      type="button"
      role="switch"
      className={styles.switch}
      disabled={!onTap}
      aria-checked={isOn}
      aria-label={PrivatePayMessages.title}
      aria-description={PrivatePayMessages.switchHint}
      title={PrivatePayMessages.title}
      data-key="private_pay_switch"
      data-ripple
      onClick={onTap}
    >
      <ShieldIcon size={20} filled={isOn} />
    </button>
  );
}
