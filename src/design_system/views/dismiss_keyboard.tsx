import type { MouseEvent, ReactNode } from 'react';
import { closeKeyboard } from '#/core/navigation/close_keyboard';

interface DismissKeyboardProps {
  /** Called after every tap that no control takes. */
  readonly onTap?: () => void;
  readonly children: ReactNode;
}

/** A view with fields of its own has `data-takes-keys`. */
const controls =
  'a, button, input, label, select, summary, textarea, [contenteditable], [role="button"], [tabindex="0"], [data-takes-keys]';

/** A tap beside all controls closes the on-screen keyboard. */
export function DismissKeyboard({ onTap, children }: DismissKeyboardProps) {
  const onClick = ({ target }: MouseEvent) => {
    if (target instanceof Element && target.closest(controls)) {
      return;
    }
    closeKeyboard();
    onTap?.();
  };
  return (
    <div role="presentation" style={{ display: 'contents' }} onClickCapture={onClick}>
      {children}
    </div>
  );
}
