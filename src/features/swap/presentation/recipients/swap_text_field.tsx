import type { ComponentProps, ReactNode } from 'react';
import { exactText } from '#/design_system/controls/exact_text';
import styles from './swap_text_field.module.css';

interface SwapTextFieldProps extends Pick<ComponentProps<'input'>, 'enterKeyHint' | 'onFocus' | 'onBlur'> {
  readonly value: string;
  readonly hint: string;
  readonly onChanged: (text: string) => void;
  readonly onSubmitted?: () => void;
  /** Before the text. */
  readonly icon?: ReactNode;
  /** Buttons behind the text. */
  readonly trailing?: ReactNode;
  readonly isInvalid?: boolean;
  readonly viewKey: string;
}

/** One line for an address or whatever else is copied rather than written. */
export function SwapTextField({
  value,
  hint,
  onChanged,
  onSubmitted,
  icon,
  trailing,
  isInvalid = false,
  viewKey,
  ...input
}: SwapTextFieldProps) {
  return (
    <div className={styles.box} data-invalid={isInvalid}>
      <label className={styles.field}>
        {icon}
        <input
          {...exactText}
          {...input}
          className={styles.text}
          value={value}
          placeholder={hint}
          aria-label={hint}
          aria-invalid={isInvalid}
          data-key={viewKey}
          onChange={({ target }) => onChanged(target.value)}
          onKeyDown={({ key, nativeEvent }) => key === 'Enter' && !nativeEvent.isComposing && onSubmitted?.()}
        />
      </label>
      {trailing}
    </div>
  );
}
