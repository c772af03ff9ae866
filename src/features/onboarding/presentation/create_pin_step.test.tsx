// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { followPresses } from '#/toolkit/navigation/press_cover';
import { CreatePinStep } from './create_pin_step';

/**
 * Longer than a quick tap, so each press below counts as one of a slow finger.
 */
const slowPressMs = 300;
const pauseMs = 1_000;

afterEach(() => {
  cleanup();
  // Puts the real clock back, or the faked one would go on into the next test.
  vi.useRealTimers();
});

test('the second tap of a slow finger on the last digit of a new PIN doesn’t begin its repetition', () => {
  vi.useFakeTimers();
  const stop = followPresses();
  const step = (firstPin: string | null) => (
    <CreatePinStep
      firstPin={firstPin}
      errorMessage={null}
      busyLabel={null}
      onChosen={() => {}}
      onConfirmed={() => {}}
    />
  );
  const { container, rerender } = render(step(null));
  const keys = () => [...container.querySelectorAll('[data-key="pin_key_0"]')];
  // Happy-dom lays nothing out, so a hit test is answered with the key itself, whatever the
  // coordinates are.
  document.elementsFromPoint = keys;
  // Three taps at different places, each held for 300 ms and begun 1,000 ms after the last
  // release. No time passes after the final release, so the step changes right under the finger.
  for (const clientX of [90, 180, 0]) {
    vi.advanceTimersByTime(pauseMs);
    for (const type of ['pointerdown', 'pointerup']) {
      keys()[0]?.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, bubbles: true }));
      vi.advanceTimersByTime(type === 'pointerdown' ? slowPressMs : 0);
    }
  }
  const isCovered = () => document.querySelector('[data-covers]') !== null;
  expect(isCovered()).toBe(false);
  rerender(step('123450'));
  expect(isCovered()).toBe(true);
  vi.advanceTimersByTime(pauseMs);
  expect(isCovered()).toBe(false);
  stop();
});
