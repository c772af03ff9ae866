import { type ReactNode, useState } from 'react';
import { closeKeyboard } from '#/core/navigation/close_keyboard';
import { typesText } from '#/toolkit/navigation/use_layer_focus';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useKeyboardClosed } from './use_keyboard_closed';

interface KeepsTextProps {
  /** Something was typed that would have to be typed anew. */
  readonly isFilled: boolean;
  readonly children: ReactNode;
}

/**
 * For a form whose texts go with it. While somebody writes there, a tap beside its sheet, a drag or a system back ends the writing
 * alone: mostly they want to put the keyboard away. The next one closes the form.
 */
export function KeepsText({ isFilled, children }: KeepsTextProps) {
  const [isWriting, setIsWriting] = useState(false);
  usePopScope(!(isFilled && isWriting), closeKeyboard);
  useKeyboardClosed(closeKeyboard);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: The fields in it take the keys.
    <div
      role="presentation"
      style={{ display: 'contents' }}
      onFocus={({ target }) => setIsWriting(target.matches(typesText))}
      onBlur={() => setIsWriting(false)}
    >
      {children}
    </div>
  );
}
