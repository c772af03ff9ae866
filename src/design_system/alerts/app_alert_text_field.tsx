import type { ComponentProps, KeyboardEvent } from 'react';
import styles from './app_alert_text_field.module.css';

interface AppAlertTextFieldProps {
  readonly value: string;
  readonly onChanged: (text: string) => void;
  /** Called when the user ends the text with the keyboard. */
  readonly onSubmitted?: (text: string) => void;
  readonly hint: string;
  /** Spoken in place of the hint. */
  readonly semanticLabel?: string;
  readonly autofocus?: boolean;
  readonly autocorrect?: boolean;
  readonly enableSuggestions?: boolean;
  readonly keyboardType?: ComponentProps<'input'>['inputMode'];
  readonly viewKey?: string;
}

/** The one-line field of an alert. */
export function AppAlertTextField({
  value,
  onChanged,
  onSubmitted,
  hint,
  semanticLabel,
  autofocus = false,
  autocorrect = true,
  enableSuggestions = true,
  keyboardType = 'text',
  viewKey,
}: AppAlertTextFieldProps) {
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && !event.nativeEvent.isComposing) {
      // An alert that closes now hands the focus back, and the same key would press what gets it.
      event.preventDefault();
      onSubmitted?.(value);
    }
  };
  return (
    <label className={styles.frame}>
      <input
        className={styles.field}
        value={value}
        placeholder={hint}
        aria-label={semanticLabel}
        dir="auto"
        // biome-ignore lint/a11y/noAutofocus: the alert was opened to type into it.
        autoFocus={autofocus}
        autoComplete="off"
        autoCapitalize="none"
        autoCorrect={autocorrect ? 'on' : 'off'}
        spellCheck={enableSuggestions}
        inputMode={keyboardType}
        enterKeyHint="done"
        data-key={viewKey}
        onChange={({ target }) => onChanged(target.value)}
        onKeyDown={onKeyDown}
      />
    </label>
  );
}
