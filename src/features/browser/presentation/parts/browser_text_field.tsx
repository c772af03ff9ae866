import { type ComponentProps, type KeyboardEvent, useId } from 'react';
import { exactText } from '#/design_system/controls/exact_text';
import type { Icon } from '#/design_system/icons/create_icon';
import { BrowserMessages } from '#/l10n/browser_messages';
import styles from './browser_text_field.module.css';

interface BrowserTextFieldProps extends Pick<ComponentProps<'input'>, 'autoFocus' | 'onFocus'> {
  readonly value: string;
  readonly hint: string;
  /** Spoken in place of the hint. */
  readonly label?: string;
  readonly kind: 'name' | 'address';
  /** Called when the user ends the text with the keyboard. */
  readonly onSubmitted?: () => void;
  readonly onChanged: (text: string) => void;
  readonly icon?: Icon;
  /** Says below the field that this is no address. */
  readonly hasError?: boolean;
  readonly viewKey: string;
}

export function BrowserTextField(props: BrowserTextFieldProps) {
  const { value, hint, kind, onSubmitted, onChanged, hasError = false, viewKey, icon: FieldIcon } = props;
  const errorId = useId();
  const isAddress = kind === 'address';
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && onSubmitted && !event.nativeEvent.isComposing) {
      // A sheet that closes now hands the focus back, and the same key would press what gets it.
      event.preventDefault();
      onSubmitted();
    }
  };
  return (
    <div>
      <label className={styles.frame} data-error={hasError}>
        {FieldIcon && <FieldIcon size={20} className={styles.icon} />}
        <input
          {...exactText}
          className={styles.input}
          value={value}
          placeholder={hint}
          aria-label={props.label ?? hint}
          aria-invalid={hasError}
          aria-describedby={hasError ? errorId : undefined}
          dir={isAddress && value ? 'ltr' : 'auto'}
          inputMode={isAddress ? 'url' : 'text'}
          enterKeyHint={isAddress ? 'go' : 'next'}
          // biome-ignore lint/a11y/noAutofocus: who opened the sheet wants to type.
          autoFocus={props.autoFocus}
          data-key={viewKey}
          onFocus={props.onFocus}
          onChange={({ target }) => onChanged(target.value)}
          onKeyDown={onKeyDown}
        />
      </label>
      {hasError && (
        <p id={errorId} className={styles.error} role="alert">
          {BrowserMessages.notAnAddress}
        </p>
      )}
    </div>
  );
}
