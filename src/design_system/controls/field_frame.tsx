import { type ReactNode, useId } from 'react';
import styles from './field_frame.module.css';

export interface FieldTexts {
  /** Lies in the field while that is empty, and moves up when someone types. */
  readonly label?: string;
  /** Shows in the empty field, below a label only while someone is about to type. */
  readonly hint?: string;
  /** Below the field. An error takes its place. */
  readonly help?: ReactNode;
  readonly error?: string | null;
  /** A button or an icon at the end of the field. */
  readonly trailing?: ReactNode;
  readonly viewKey?: string;
}

interface ControlProps {
  readonly id: string;
  readonly className?: string;
  readonly placeholder: string;
  readonly 'aria-label'?: string;
  readonly 'aria-invalid': boolean;
  readonly 'aria-describedby'?: string;
  readonly 'data-key'?: string;
}

interface FieldFrameProps extends FieldTexts {
  readonly children: (control: ControlProps) => ReactNode;
}

/** What all fields of the theme have in common. */
export function FieldFrame({ label, hint = ' ', help, error, trailing, viewKey, children }: FieldFrameProps) {
  const id = useId();
  const noteId = `${id}note`;
  const note = error || help;
  return (
    <div>
      <label htmlFor={id} className={styles.field} data-invalid={!!error}>
        {children({
          id,
          className: styles.control,
          // Style sheets see by it whether the field is empty, so there is always one.
          placeholder: hint,
          // Else a button at the end would be read as part of the label.
          'aria-label': label ?? hint,
          'aria-invalid': !!error,
          'aria-describedby': note ? noteId : undefined,
          'data-key': viewKey,
        })}
        {label && <span className={styles.label}>{label}</span>}
        {trailing && <span className={styles.trailing}>{trailing}</span>}
      </label>
      {note && (
        <p id={noteId} className={styles.note} role={error ? 'alert' : undefined}>
          {note}
        </p>
      )}
    </div>
  );
}
