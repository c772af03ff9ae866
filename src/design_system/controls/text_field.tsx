import type { ComponentProps } from 'react';
import { FieldFrame, type FieldTexts } from './field_frame';

type TextFieldProps = FieldTexts & Omit<ComponentProps<'input'>, 'placeholder' | 'className'>;

/**
 * The theme's one-line field. Everything that an `input` takes goes to it. Browsers would keep what is typed and offer it
 * again, whatever PIN opened the app.
 */
export function TextField({ label, hint, help, error, trailing, viewKey, ...input }: TextFieldProps) {
  return (
    <FieldFrame label={label} hint={hint} help={help} error={error} trailing={trailing} viewKey={viewKey}>
      {(control) => <input autoComplete="off" {...input} {...control} />}
    </FieldFrame>
  );
}
