import { SwapVerticalIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import styles from './denomination_toggle.module.css';

interface DenominationToggleProps {
  /** What the amount is in the other unit. */
  readonly equivalent: string;
  readonly label: string;
  /** Left out: not now. */
  readonly onTap?: () => void;
}

/** Shows the amount in the other unit, and changes to that one. */
export function DenominationToggle({ equivalent, label, onTap }: DenominationToggleProps) {
  return (
    <button
      type="button"
      className={styles.toggle}
      disabled={!onTap}
      title={label}
      aria-label={`${equivalent}. ${label}`}
      data-key="send_denom_toggle"
      data-flips
      data-ripple
      onClick={onTap}
    >
      <ScaleDown>
        <bdi>{equivalent}</bdi>
      </ScaleDown>
      <SwapVerticalIcon key={equivalent} size={16} className={styles.icon} />
    </button>
  );
}
