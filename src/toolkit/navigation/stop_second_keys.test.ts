// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopSecondKeys } from './stop_second_keys';

interface Case {
  /** Between them the pauses, in milliseconds. */
  readonly keys: readonly (string | number)[];
  /** The first press takes this button away so much later. Left out: it stays, and has the focus. */
  readonly goesAfter?: number;
  readonly isLed?: boolean;
  readonly isHeard: boolean;
}

test.each<Case>([
  { keys: ['Enter', 150, 'Enter'], goesAfter: 0, isHeard: false },
  { keys: [' ', 400, ' '], goesAfter: 100, isHeard: false },
  { keys: ['Enter', 150, 'Enter', 100, 'Enter'], goesAfter: 0, isHeard: false },
  { keys: ['Enter', 800, 'Enter'], goesAfter: 700, isHeard: false }, // A slow phone.
  { keys: ['Enter', 700, 'Enter'], goesAfter: 0, isHeard: true },
  { keys: ['Enter', 50, 'Tab', 50, 'Enter'], goesAfter: 0, isHeard: true },
  { keys: ['Enter', 100, ' '], goesAfter: 0, isHeard: true },
  { keys: ['Enter', 150, 'Enter'], isHeard: true },
  { keys: ['Enter', 150, 'Enter'], isLed: true, isHeard: true }, // By a screen reader, which keeps its keys to itself.
])('%o', ({ keys, goesAfter, isLed = false, isHeard }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(stopSecondKeys());
  document.body.innerHTML = '<button>Done</button><button>Receive</button>';
  const [first, next] = document.querySelectorAll('button');
  first?.focus();
  const goOn = () => {
    first?.toggleAttribute('inert', !isLed);
    next?.focus();
  };
  const heard = vi.fn();
  next?.addEventListener('keydown', heard);
  first?.addEventListener('keydown', () => {
    heard();
    if (goesAfter !== undefined || isLed) {
      setTimeout(goOn, goesAfter);
    }
  });
  for (const step of keys) {
    if (typeof step === 'number') {
      vi.advanceTimersByTime(step);
      continue;
    }
    heard.mockClear();
    for (const type of ['keydown', 'keyup']) {
      document.activeElement?.dispatchEvent(new KeyboardEvent(type, { key: step, bubbles: true }));
      vi.advanceTimersByTime(30);
    }
  }
  expect(heard).toHaveBeenCalledTimes(isHeard ? 1 : 0);
});
