import { isTypingNumber } from '../navigation/early_digits';
import { typesText } from '../navigation/use_layer_focus';
import { delay } from '../timers';

const lookMs = 250;

/** For what opens by itself: it would take the keys away from a text field that has the focus, or from a number. */
export async function typingEnds(): Promise<void> {
  while (document.activeElement?.matches(typesText) || isTypingNumber()) {
    await delay(lookMs);
  }
}
