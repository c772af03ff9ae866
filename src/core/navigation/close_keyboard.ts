import { typesText } from '#/toolkit/navigation/use_layer_focus';

/** The on-screen keyboard goes when the field that it writes into gives up the focus. */
export function closeKeyboard(): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && focused.matches(typesText)) {
    focused.blur();
  }
}
