import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { typesText } from '#/toolkit/navigation/use_layer_focus';

/** The on-screen keyboard goes when the field that it writes into gives up the focus. */
export function closeKeyboard(): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && focused.matches(typesText)) {
    focused.blur();
  }
}

/** For "done" in a field that stays. Whoever types on real keys goes on where they are. */
export function endTyping(): void {
  if (sl.get(deviceToken).viewMetrics.value.keyboardHeight > 0) {
    closeKeyboard();
  }
}
