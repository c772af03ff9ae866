import type { ComponentProps, KeyboardEvent, ReactNode } from 'react';
import { AddressLine } from '#/design_system/address/address_line';
import { exactText } from '#/design_system/controls/exact_text';
import styles from './swap_text_field.module.css';

interface SwapTextFieldProps extends Pick<ComponentProps<'input'>, 'enterKeyHint' | 'onFocus' | 'onBlur'> {
  readonly value: string;
  readonly hint: string;
  readonly onChanged: (text: string) => void;
  /** Left out: who has written enough leaves the field. */
  readonly onSubmitted?: () => void;
  /** Before the text. */
  readonly icon?: ReactNode;
  /** Buttons behind the text. */
  readonly trailing?: ReactNode;
  readonly isInvalid?: boolean;
  /** Shows both ends of what has no room. */
  readonly isAddress?: boolean;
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
  isAddress = false,
  viewKey,
  ...input
}: SwapTextFieldProps) {
  const endOnEnter = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) {
      return;
    }
    if (onSubmitted) {
      // A sheet that closes now hands the focus back, and the same key would press what gets it.
      event.preventDefault();
      onSubmitted();
    } else {
      event.currentTarget.blur();
    }
  };
  return (
    <div className={styles.box} data-invalid={isInvalid}>
      <label className={styles.field}>
        {icon}
        <span className={styles.input}>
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
            onKeyDown={endOnEnter}
          />
          {isAddress && value !== '' && (
            <span className={styles.address} aria-hidden="true">
              <AddressLine address={value} emphasisChars={0} />
            </span>
          )}
        </span>
      </label>
      {trailing}
    </div>
  );
}
