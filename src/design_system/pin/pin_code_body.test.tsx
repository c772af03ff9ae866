// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { followPresses } from '#/toolkit/navigation/press_cover';
import { FingerprintIcon } from '../icons/icons';
import { PinCodeBody, type PinCodeBodyProps } from './pin_code_body';

beforeEach(() => {
  vi.useFakeTimers();
});
// Unmounting comes first, while the fake clock is still in place, so that timers are cleared by
// the same clock that made them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Renders a body and returns ways to act on it and read it. `update` lays its props over those
 * given to `show` but not over earlier updates: whatever the next call leaves out is back at its
 * first value.
 */
function show(props: Partial<PinCodeBodyProps> = {}) {
  const onCompleted = vi.fn();
  const body = (more: Partial<PinCodeBodyProps>) => (
    <PinCodeBody title="PIN" subtitle="Enter it" onCompleted={onCompleted} {...props} {...more} />
  );
  const { container, rerender } = render(body({}));
  const key = (name: string) => {
    const found = container.querySelector<HTMLElement>(`[data-key="pin_key_${name}"]`);
    if (!found) {
      throw new Error(`There is no key ${name}`);
    }
    return found;
  };
  return {
    container,
    key,
    onCompleted,
    update: (more: Partial<PinCodeBodyProps>) => rerender(body(more)),
    type: (digits: string) => {
      for (const digit of digits) {
        fireEvent.click(key(digit));
      }
    },
    entered: () => container.querySelectorAll('[data-dot=filled]').length,
    message: () => container.querySelector('h1 + div')?.textContent,
    isRejected: () => container.querySelector('[data-rejected=true]') !== null,
    // A key that can't be pressed is told by `aria-disabled`, not by the `disabled` attribute.
    isEnabled: (name: string) => key(name).getAttribute('aria-disabled') !== 'true',
  };
}

/** By a finger that presses for so long, and stays away for so long before. Each time it comes from elsewhere. */
function tapZero(times: number, pressFor: number, awayFor = 1_000): void {
  // Looked up for each event, since a press may change what is on the page.
  const keys = () => [...document.querySelectorAll('[data-key="pin_key_0"]')];
  // There is no layout in this environment to find an element by its position, so every point is
  // said to hit the zero key.
  document.elementsFromPoint = keys;
  // Five taps come at 360, 270, 180, 90 and 0, so the last is always at 0. A following call for
  // one tap therefore hits the same place again; with `times` 0 nothing is tapped.
  for (let clientX = (times - 1) * 90; clientX >= 0; clientX -= 90) {
    const finger = { pointerId: 1, clientX, detail: 1, bubbles: true };
    vi.advanceTimersByTime(awayFor);
    for (const type of ['pointerdown', 'pointerup', 'click']) {
      act(() => {
        keys()[0]?.dispatchEvent(new PointerEvent(type, finger));
        vi.advanceTimersByTime(type === 'pointerdown' ? pressFor : 0);
      });
    }
  }
}

// After "12" and backspace a 1 is left, and 3 to 7 make it six digits: "134567". The 8 and the
// second backspace come too late and change nothing.
test('six digits are handed over once, and then nothing can be typed until they are judged', () => {
  const { entered, key, onCompleted, type } = show();
  type('12');
  fireEvent.click(key('backspace'));
  type('345678');
  fireEvent.click(key('backspace'));
  expect(onCompleted.mock.calls).toEqual([['134567']]);
  expect(entered()).toBe(6);
});

// `isTaken` says that no cover lies over the keys 700 ms after the second body has come. In every
// row it is gone by 1000 ms, so even a slow hand is held up only briefly.
test.each([
  { pressFor: 300, isNew: true, isTaken: false },
  { pressFor: 300, isNew: false, isTaken: true },
  { pressFor: 300, secondTaps: 1, isNew: true, isTaken: false }, // Such a hand is no quicker for it.
  { pressFor: 100, isNew: true, isTaken: true }, // A quick hand types on.
  { pressFor: 300, awayFor: 400, isNew: true, isTaken: true }, // So does one that types evenly.
])(
  'after $pressFor ms on the last digit before, a second tap begins this PIN: $isTaken',
  async ({ pressFor, awayFor, secondTaps = 0, isNew, isTaken }) => {
    const stop = followPresses();
    show();
    // Five digits are one too few, so the first body never completes its PIN before it is
    // replaced. `secondTaps` then adds one more at the same place after only 300 ms.
    tapZero(5, pressFor, awayFor);
    tapZero(secondTaps, pressFor, 300);
    cleanup();
    show({ isNew });
    await vi.advanceTimersByTimeAsync(700);
    expect(document.querySelector('[data-covers]') === null).toBe(isTaken);
    vi.advanceTimersByTime(300);
    expect(document.querySelector('[data-covers]')).toBeNull();
    stop();
  },
);

test('who types on evenly is heard though the PIN before had to be judged first', async () => {
  const stop = followPresses();
  const { update } = show();
  // These taps are 400 ms apart. The body turns new 200 ms after the last one and is covered, but
  // the cover is gone at 350 ms, before the next tap in that rhythm would land.
  tapZero(5, 300, 400);
  await vi.advanceTimersByTimeAsync(200);
  update({ isNew: true });
  expect(document.querySelector('[data-covers]')).not.toBeNull();
  await vi.advanceTimersByTimeAsync(150);
  expect(document.querySelector('[data-covers]')).toBeNull();
  stop();
});

// The rhythm is the one that shortens the cover in the test before. After a refusal it earns
// nothing: the cover still lies there at 700 ms and is gone at 1000.
test('nor does it begin the one that follows a refused one, however evenly that was typed', async () => {
  const stop = followPresses();
  const { onCompleted, update } = show({ isNew: true });
  tapZero(6, 300, 400);
  expect(onCompleted).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(1_000); // It took long to judge.
  expect(document.querySelector('[data-covers]')).toBeNull();
  update({ isNew: true, error: true });
  await vi.advanceTimersByTimeAsync(700);
  expect(document.querySelector('[data-covers]')).not.toBeNull();
  await vi.advanceTimersByTimeAsync(300);
  expect(document.querySelector('[data-covers]')).toBeNull();
  stop();
});

// The second refusal arrives with `error` already true from the first round, so a body that looked
// only for a change of that prop would miss it. A repeated update without a new PIN must not show
// it again.
test('each refusal shows once and begins anew, also when it says the same as the one before', () => {
  const { entered, isRejected, onCompleted, type, update } = show();
  for (const pin of ['111111', '222222']) {
    type(pin);
    expect(isRejected()).toBe(false);
    update({ error: true, isError: true });
    expect(isRejected()).toBe(true);
    act(() => vi.advanceTimersByTime(400));
    update({ error: true });
    type('9'); // The end of a PIN with one digit too many.
    act(() => vi.advanceTimersByTime(100));
    // 500 ms after the refusal the dots are empty, which also proves that the 9 typed during the
    // shake was dropped.
    expect([isRejected(), entered()]).toEqual([false, 0]);
    update({ error: true });
    expect(isRejected()).toBe(false);
  }
  expect(onCompleted).toHaveBeenCalledTimes(2);
});

test('a wait is counted down and ends at its last moment', () => {
  const onBiometric = vi.fn();
  const { entered, isEnabled, key, message, type } = show({
    cooldown: PinCooldown.forWait(2_400),
    onBiometric,
    biometricIcon: FingerprintIcon,
  });
  // The steps add up to 0, 399, 400, 1399, 1400, 2399 and 2400 ms. Seconds are rounded up: with
  // 2001 ms left it says 3, with 2000 it says 2. A digit is tried at each step and only the last
  // is taken, while the biometric key works throughout.
  const seen = [0, 399, 1, 999, 1, 999, 1].map((wait) => {
    act(() => vi.advanceTimersByTime(wait));
    type('1');
    return [message(), isEnabled('1'), isEnabled('biometric')];
  });
  const wait = (seconds: number) => [`Try again in ${seconds}s`, false, true];
  expect(seen).toEqual([wait(3), wait(3), wait(2), wait(2), wait(1), wait(1), ['Enter it', true, true]]);
  expect(entered()).toBe(1);
  fireEvent.click(key('biometric'));
  expect(onBiometric).toHaveBeenCalledOnce();
});

// Busy and waiting at once, the body speaks of being busy; the label wins over the countdown.
test('while its owner is busy the body says so, and takes no digits', () => {
  const { container, entered, isEnabled, type, update } = show();
  update({ busyLabel: 'Verifying…', enabled: false, cooldown: PinCooldown.forWait(5_000) });
  type('1');
  expect(entered()).toBe(0);
  expect(isEnabled('backspace')).toBe(false);
  expect(container.querySelector('[role=status]')?.textContent).toBe('Verifying…');
  expect(container.querySelector('[data-key=pin_busy_spinner]')).not.toBeNull();
});

// Only the first press counts: a held key repeats, Ctrl makes a shortcut of the 2, and a letter is
// no digit.
test('a keyboard types too, but not into a page that lies below another one', () => {
  const { container, entered } = show();
  const press = (init: KeyboardEventInit) => fireEvent.keyDown(window, init);
  press({ key: '1' });
  press({ key: '1', repeat: true });
  press({ key: '2', ctrlKey: true });
  press({ key: 'a' });
  expect(entered()).toBe(1);
  press({ key: 'Backspace' });
  expect(entered()).toBe(0);
  // Key presses are heard on the window, so they would reach a covered page as well; being inert
  // is what stops them.
  container.inert = true;
  press({ key: '1' });
  expect(entered()).toBe(0);
});

// The presses overlap, and the second pointer isn't the primary one. Each must count without a
// click, while a tap that does bring a click after its pointerup must not count twice: 2 becomes
// 3, not 4.
test('two thumbs lose no digit, and a tap of one counts once', () => {
  const { entered, key } = show();
  const [first, second] = [
    { pointerId: 1, isPrimary: true },
    { pointerId: 2, isPrimary: false },
  ];
  fireEvent.pointerDown(key('1'), first);
  fireEvent.pointerDown(key('2'), second);
  fireEvent.pointerUp(key('1'), first);
  fireEvent.pointerUp(key('2'), second);
  expect(entered()).toBe(2); // the browser makes no click of either

  fireEvent.pointerDown(key('3'), first);
  fireEvent.pointerUp(key('3'), first);
  fireEvent.click(key('3'));
  expect(entered()).toBe(3);
});
