import { ArrowRightIcon } from '#/design_system/icons/icons';
import { DirectDepositScreenMessages } from '#/l10n/direct_deposit_screen_messages';
import styles from './converts_arrow.module.css';

/** A light runs along the arrow, from what is sent to what arrives. */
export function ConvertsArrow() {
  return (
    <div className={styles.converts}>
      <span className={styles.arrow}>
        <ArrowRightIcon size={22} />
        <span className={styles.light}>
          <ArrowRightIcon size={22} />
        </span>
      </span>
      <span className={styles.word}>{DirectDepositScreenMessages.converts}</span>
    </div>
  );
}
