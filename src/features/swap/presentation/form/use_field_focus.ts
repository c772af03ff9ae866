import { type FocusEvent, type HTMLAttributes, type MouseEvent, useEffect, useState } from 'react';
import { useKeyboardClosed } from '#/design_system/controls/use_keyboard_closed';
import { deviceToken } from '#/platform/device';
import type { Cancel } from '#/toolkit/cancel';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';

export interface FieldFocus {
  /** Somebody writes into a field inside of the element. The keypad has to give way: it would take the digits. */
  readonly isTyping: boolean;
  readonly handlers: Pick<HTMLAttributes<HTMLElement>, 'onFocus' | 'onBlur' | 'onMouseDownCapture'>;
}

/** A system back, and whoever puts the keyboard away, ends the typing first. */
export function useFieldFocus(): FieldFocus {
  const [isTyping, setIsTyping] = useState(false);
  useKeyboardClosed(leaveField);
  usePopScope(!isTyping, leaveField);
  useEffect(() => (isTyping ? keepFieldInSight() : undefined), [isTyping]);
  return {
    isTyping,
    handlers: {
      onFocus: ({ target }: FocusEvent) => setIsTyping(target.matches('input')),
      onBlur({ target }: FocusEvent) {
        // It stays the active one while the user is away in another app, to copy an address.
        if (document.activeElement !== target) {
          setIsTyping(false);
        }
      },
      // A button beside the field would take its focus, and be gone from under the finger when the layout changes.
      onMouseDownCapture(event: MouseEvent) {
        if (isTyping && event.target instanceof Element && event.target.closest('button')) {
          event.preventDefault();
        }
      },
    },
  };
}

/** The keyboard comes a moment after the focus, and takes its room from the fields. */
function keepFieldInSight(): Cancel {
  const show = () => void document.activeElement?.scrollIntoView({ block: 'nearest' });
  show();
  return sl.get(deviceToken).viewMetrics.addListener(() => requestAnimationFrame(show));
}

function leaveField(): void {
  const { activeElement } = document;
  if (activeElement instanceof HTMLInputElement) {
    activeElement.blur();
  }
}
