// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useUnreadTaps } from './use_unread_taps';

// The hook waits for an animation frame and then compares the times of events with it, so the
// tests move the clock by hand.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

// The hook measures a pause from the last pointerup, so `pauseMs` alone says whether a tap goes on
// from the one before. In the last row there is no tap before, and 500 ms are enough for the first
// one to count as read.
test.each([
  { taps: 4, pressMs: 60, pauseMs: 300, sent: 0 },
  { taps: 3, pressMs: 250, pauseMs: 300, sent: 0 },
  { taps: 2, pressMs: 700, pauseMs: 130, sent: 0 },
  { taps: 4, pressMs: 60, pauseMs: 450, sent: 0 },
  { taps: 1, pressMs: 700, pauseMs: 500, sent: 1 }, // Somebody who has read it.
])('$taps taps of $pressMs ms with pauses of $pauseMs ms send $sent', ({ taps, pressMs, pauseMs, sent }) => {
  const view = document.body.appendChild(document.createElement('div'));
  const button = view.appendChild(document.createElement('button'));
  const send = vi.fn();
  button.addEventListener('click', send);
  // The events carry no coordinates, so all taps lie at one place and the reach of 44 never ends a
  // run.
  const { unmount } = renderHook(() => useUnreadTaps({ current: view }, 44, false));
  vi.advanceTimersByTime(20); // Until it shows.
  for (let tap = 0; tap < taps; tap += 1) {
    vi.advanceTimersByTime(pauseMs);
    button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    vi.advanceTimersByTime(pressMs);
    button.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));
    // A `detail` above 0 marks the click as a pointer's; with 0 the hook would judge it as a key.
    // The verdict itself was reached at the pointerdown.
    button.dispatchEvent(new PointerEvent('click', { bubbles: true, detail: 1 }));
  }
  expect(send).toHaveBeenCalledTimes(sent);
  unmount();
  view.remove();
});

// On the first mount keys are let through at once, hence the press after 20 ms. Each change of
// `isBusy` starts the hook's effect again, now with the view known to have been there, and so keys
// have to pause first.
test('keys that go on press nothing that a busy button has become, and nobody who comes anew waits', () => {
  const view = document.body.appendChild(document.createElement('div'));
  const button = view.appendChild(document.createElement('button'));
  const send = vi.fn();
  button.addEventListener('click', send);
  const { rerender, unmount } = renderHook(({ isBusy }) => useUnreadTaps({ current: view }, 44, isBusy), {
    initialProps: { isBusy: false },
  });
  const pressAfter = (pauseMs: number) => {
    vi.advanceTimersByTime(pauseMs);
    button.dispatchEvent(new PointerEvent('click', { bubbles: true }));
  };
  pressAfter(20);
  expect(send).toHaveBeenCalledTimes(1);
  rerender({ isBusy: true });
  vi.advanceTimersByTime(20);
  rerender({ isBusy: false });
  // These come 100, 550 and 1000 ms after the button is back. A refused press counts as the last
  // key too, so each pause is measured from the press before; only the 700 ms that follow are long
  // enough to end the run.
  for (const pauseMs of [100, 450, 450]) {
    pressAfter(pauseMs);
  }
  expect(send).toHaveBeenCalledTimes(1);
  pressAfter(700);
  expect(send).toHaveBeenCalledTimes(2);
  unmount();
  view.remove();
});
