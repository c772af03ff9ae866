import { isTypingNumber } from '../navigation/early_digits';
import { isInUse } from '../navigation/press_cover';
import { typesText } from '../navigation/use_layer_focus';
import { delay } from '../timers';

const lookMs = 250;

/**
 * For what opens by itself: it would take the keys away from a text field that has the focus, or from a number, and the next tap
 * from whatever somebody is busy with.
 */
export async function quietMoment(): Promise<void> {
  while (isWriting() || isInUse()) {
    await delay(lookMs);
  }
}

/** For what the user has asked for, and that took its time: whoever still waits for it where they were has it at once. */
export async function dueMoment(isAwaited: boolean): Promise<void> {
  if (!isAwaited || isWriting()) {
    await quietMoment();
  }
}

const isWriting = () => document.activeElement?.matches(typesText) === true || isTypingNumber();
