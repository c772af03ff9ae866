import type { KeyboardEvent } from 'react';
import { endTyping } from '#/core/navigation/close_keyboard';
import { CloseIcon, SearchIcon } from '../icons/icons';
import { IconButton } from './icon_button';
import styles from './search_field.module.css';

interface SearchFieldProps {
  readonly hint: string;
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** Opens the keyboard with the list. */
  readonly autoFocus?: boolean;
  /** Names a button that empties the field. Left out: there is none. */
  readonly clearLabel?: string;
  readonly viewKey?: string;
}

/** One line above a list that it searches through. The hint gets smaller where there is no room for it. */
export function SearchField({ hint, value, onChange, clearLabel, viewKey, ...input }: SearchFieldProps) {
  const takeKey = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) {
      return;
    }
    if (event.key === 'Enter') {
      endTyping(); // All is found already, below the on-screen keyboard.
    } else if (event.key === 'Escape' && value !== '') {
      event.preventDefault(); // It would leave the page.
      onChange('');
    }
  };
  return (
    <label className={styles.field} style={{ '--hint-length': hint.length }}>
      <SearchIcon size={20} className={styles.icon} />
      <input
        {...input}
        className={styles.control}
        value={value}
        placeholder={hint}
        aria-label={hint}
        enterKeyHint="search"
        autoComplete="off"
        spellCheck={false}
        data-key={viewKey}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={takeKey}
      />
      {clearLabel && value !== '' && (
        // Whoever clears a search goes on with another one.
        <span role="presentation" onMouseDownCapture={(event) => event.preventDefault()}>
          <IconButton
            label={clearLabel}
            icon={CloseIcon}
            size={20}
            className={styles.clear}
            onPressed={() => onChange('')}
          />
        </span>
      )}
    </label>
  );
}
