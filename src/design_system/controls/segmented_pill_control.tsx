/*
 * Draws one button per label and marks the one at `selectedIndex` as pressed. It keeps no
 * selection of its own: a tap only reports its index, and the mark moves once the parent passes a
 * new `selectedIndex`.
 */
import { ScaleDown } from '../layout/scale_down';
import { tint } from '../theme/tint';
import styles from './segmented_pill_control.module.css';

interface SegmentedPillControlProps {
  readonly selectedIndex: number;
  /**
   * Each text is also its button's React key, so no two may be equal.
   */
  readonly labels: readonly string[];
  /** Is called for the selected segment too. */
  readonly onChanged: (index: number) => void;
}

const tints = { '--fill': tint(0xb30a1426), '--border': tint(0x47325a96) };

export function SegmentedPillControl({ selectedIndex, labels, onChanged }: SegmentedPillControlProps) {
  return (
    <div className={styles.segments} style={tints}>
      {labels.map((label, index) => (
        <button
          key={label}
          type="button"
          className={styles.pill}
          aria-pressed={index === selectedIndex}
          data-ripple
          onClick={() => onChanged(index)}
        >
          <ScaleDown>{label}</ScaleDown>
        </button>
      ))}
    </div>
  );
}
