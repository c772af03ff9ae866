// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopSecondKeys } from './stop_second_keys';

interface Case {
  /** Between them the pauses, in milliseconds. One with "…" is held down. */
  readonly keys: readonly (string | number)[];
  /** The first press takes this button away so much later. Left out: it stays, and has the focus. */
  readonly goesAfter?: number;
  readonly isLed?: boolean;
  /** It ends a text, and nothing that can be pressed comes next. */
  readonly isText?: boolean;
  readonly isSwitch?: boolean;
  readonly isHeard: boolean;
}

test.each<Case>([
  { keys: ['Enter', 150, 'Enter'], goesAfter: 0, isHeard: false },
  { keys: [' ', 400, ' '], goesAfter: 100, isHeard: false },
  { keys: ['Enter', 150, 'Enter', 100, 'Enter'], goesAfter: 0, isHeard: false },
  { keys: ['Enter', 100, 'Enter…'], goesAfter: 0, isHeard: false },
  { keys: ['Enter', 800, 'Enter'], goesAfter: 700, isHeard: false }, // A slow phone.
  { keys: ['Enter', 700, 'Enter'], goesAfter: 0, isHeard: true },
  { keys: ['Enter', 50, 'Tab', 50, 'Enter'], goesAfter: 0, isHeard: true },
  { keys: ['Enter', 100, ' '], goesAfter: 0, isHeard: true },
  { keys: ['Enter', 150, 'Enter'], goesAfter: 0, isText: true, isHeard: true },
  { keys: ['Enter', 150, 'Enter'], isHeard: true },
  { keys: [' ', 100, ' '], isSwitch: true, isHeard: false },
  { keys: [' ', 400, ' '], isSwitch: true, isHeard: true },
  { keys: ['Enter', 150, 'Enter'], isLed: true, isHeard: true }, // By a screen reader, which keeps its keys to itself.
])('%o', ({ keys, goesAfter, isLed = false, isText = false, isSwitch = false, isHeard }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(stopSecondKeys());
  document.body.innerHTML = isText
    ? '<input><main tabindex="-1"></main>'
    : '<button>Done</button><button>Receive</button>';
  const [first, next] = document.querySelectorAll<HTMLElement>('body > *');
  first?.toggleAttribute('data-flips', isSwitch);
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
    const [key = ''] = step.split('…');
    const send = (type: string, repeat = false) => {
      document.activeElement?.dispatchEvent(new KeyboardEvent(type, { key, repeat, bubbles: true }));
      vi.advanceTimersByTime(30);
    };
    send('keydown');
    for (let repeats = 0; step !== key && repeats < 30; repeats += 1) {
      send('keydown', true);
    }
    send('keyup');
  }
  expect(heard).toHaveBeenCalledTimes(isHeard ? 1 : 0);
});
