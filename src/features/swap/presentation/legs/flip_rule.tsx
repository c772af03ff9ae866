/*
 * Draws the rule between the two legs with a button that swaps them. The exchange itself is the
 * caller's; only the icon's rotation is kept here.
 */
import { useState } from 'react';
import { SwapVerticalIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './flip_rule.module.css';

/** Between both sides: exchanges them. */
export function FlipRule({ onFlip }: { onFlip: () => void }) {
  const [turns, setTurns] = useState(0);
  return (
    <div className={styles.rule}>
      <hr className={styles.line} />
      <button
        type="button"
        className={styles.button}
        aria-label={SwapFormMessages.swapDirection}
        data-key="swap_flip"
        data-flips
        data-ripple
        onClick={() => {
          // Adds up and never goes back: 0, 0.5, 1, 1.5. Returning to 0 would turn the icon
          // backwards on every second tap.
          setTurns(turns + 0.5);
          onFlip();
        }}
      >
        <span className={styles.icon} style={{ rotate: `${turns}turn` }}>
          <SwapVerticalIcon size={18} />
        </span>
      </button>
      <hr className={styles.line} />
    </div>
  );
}
