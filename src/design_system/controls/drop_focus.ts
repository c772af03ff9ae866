/**
 * A control keeps the focus when it was pressed, and Enter would press it again. Who types a number means the call to
 * action with it.
 */
export function dropFocus(): void {
  const { activeElement } = document;
  if (activeElement instanceof HTMLElement && activeElement.matches(pressedByEnter)) {
    activeElement.blur();
  }
}

/** Whatever does something of its own with Enter. */
export const pressedByEnter = 'a, button, input, select, textarea, [contenteditable]';
