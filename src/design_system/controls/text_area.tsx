import type { ComponentProps } from 'react';
import { FieldFrame, type FieldTexts } from './field_frame';

interface TextAreaProps extends FieldTexts, Omit<ComponentProps<'textarea'>, 'placeholder' | 'className'> {
  /** It is as high as its text, within these limits, and then scrolls. */
  readonly fewestLines: number;
  readonly mostLines: number;
}

/** The theme's field for a longer text. Everything that a `textarea` takes goes to it. */
export function TextArea({
  label,
  hint,
  help,
  error,
  trailing,
  viewKey,
  fewestLines,
  mostLines,
  ...textarea
}: TextAreaProps) {
  return (
    <FieldFrame label={label} hint={hint} help={help} error={error} trailing={trailing} viewKey={viewKey}>
      {(control) => (
        <textarea
          ref={goToEnd}
          autoComplete="off"
          {...textarea}
          {...control}
          style={{ '--fewest-lines': fewestLines, '--most-lines': mostLines }}
        />
      )}
    </FieldFrame>
  );
}

/** Whoever gets there goes on with the text. The browser begins in front of it. */
function goToEnd(field: HTMLTextAreaElement | null): void {
  field?.setSelectionRange(field.value.length, field.value.length);
}
