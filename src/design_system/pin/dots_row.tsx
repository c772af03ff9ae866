/*
 * Draws one dot for each digit of a PIN and marks how far the typing has come. It keeps no state:
 * the caller's count and its rejected flag decide everything, and screen readers are told nothing
 * of the row.
 */
import { tint } from '../theme/tint';
import styles from './dots_row.module.css';
import { pinLength } from './pin_entry';

interface DotsRowProps {
  readonly entered: number;
  /** Shakes once when it turns on. */
  readonly isRejected: boolean;
}

const tints = { '--empty-dot': tint(0x664678be) };

export function DotsRow({ entered, isRejected }: DotsRowProps) {
  return (
    <div className={styles.row} dir="ltr" style={tints} data-rejected={isRejected} aria-hidden="true">
      {Array.from({ length: pinLength }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a dot is nothing but its place.
        <span key={place} className={styles.dot} data-dot={dotAt(place, entered, isRejected)} />
      ))}
    </div>
  );
}

/**
 * With 2 digits entered, places 0 and 1 are filled, 2 is next and the others are empty. A rejected
 * row has no next dot, nor has a full one, since no place equals the count then.
 */
function dotAt(place: number, entered: number, isRejected: boolean): 'filled' | 'next' | 'empty' {
  if (place < entered) {
    return 'filled';
  }
  return place === entered && !isRejected ? 'next' : 'empty';
}
