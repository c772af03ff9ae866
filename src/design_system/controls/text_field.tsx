import { type ComponentProps, type ReactNode, useId } from 'react';
import styles from './text_field.module.css';

interface TextFieldProps extends Omit<ComponentProps<'input'>, 'placeholder' | 'className'> {
  /** Lies in the field while that is empty and moves up when something is typed. */
  readonly label: string;
  readonly error?: string | null;
  /** A button at the end of the field. */
  readonly trailing?: ReactNode;
  readonly viewKey?: string;
}

/** The theme's one-line field. Everything that an `input` takes goes to it. */
export function TextField({ label, error, trailing, viewKey, ...input }: TextFieldProps) {
  const errorId = useId();
  return (
    <div>
      <label className={styles.field} data-invalid={!!error}>
        {/* Style sheets see by the blank placeholder whether the field is empty. */}
        <input
          {...input}
          className={styles.input}
          placeholder=" "
          aria-invalid={!!error}
          aria-describedby={error ? errorId : undefined}
          data-key={viewKey}
        />
        <span className={styles.label}>{label}</span>
        {trailing}
      </label>
      {error && (
        <p id={errorId} className={styles.error} role="alert">
          {error}
        </p>
      )}
    </div>
  );
}
