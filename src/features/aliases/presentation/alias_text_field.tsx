/*
 * Draws the input for an alias, with a fixed @ before it and a mark for its status after it. The
 * field keeps no text of its own: what is typed goes to onChanged as it is, and the field shows
 * what comes back as value, so the owner may correct it. The status goes to the stylesheet, to
 * aria-invalid and to the mark.
 */
import { exactText } from '#/design_system/controls/exact_text';
import { CheckIcon, CloseIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { AliasMessages } from '#/l10n/alias_messages';
import type { AliasStatus } from './alias_state';
import styles from './alias_text_field.module.css';

interface AliasTextFieldProps {
  readonly value: string;
  readonly status: AliasStatus;
  readonly onChanged: (text: string) => void;
}

export function AliasTextField({ value, status, onChanged }: AliasTextFieldProps) {
  return (
    <label className={styles.field} data-status={status} dir="ltr" style={{ '--length': value.length }}>
      <span className={styles.at} aria-hidden="true">
        @
      </span>
      <input
        className={styles.control}
        value={value}
        placeholder={AliasMessages.nameHint}
        aria-label={AliasMessages.alias}
        aria-invalid={status === 'invalid' || status === 'taken'}
        {...exactText}
        enterKeyHint="next"
        data-key="alias_field"
        onChange={({ target }) => onChanged(target.value)}
      />
      <span className={styles.mark}>
        <StatusMark status={status} />
      </span>
    </label>
  );
}

/**
 * A name that is malformed and one that is taken get the same cross; these two also set
 * aria-invalid. Idle draws nothing.
 */
function StatusMark({ status }: { status: AliasStatus }) {
  switch (status) {
    case 'idle':
      return null;
    case 'checking':
      return <ProgressCircle size={18} thickness={2} />;
    case 'available':
      return <CheckIcon size={20} />;
    case 'invalid':
    case 'taken':
      return <CloseIcon size={20} />;
  }
}
