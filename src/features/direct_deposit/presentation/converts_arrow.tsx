import { ArrowRightIcon } from '#/design_system/icons/icons';
import { DirectDepositMessages } from '#/l10n/direct_deposit_messages';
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
      <span className={styles.word}>{DirectDepositMessages.converts}</span>
    </div>
  );
}
