// @vitest-environment happy-dom
import { cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HapticsController } from '#/core/feedback/haptics_controller';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { TapHaptics } from './tap_haptics';

let device: FakeDevice;

beforeEach(() => {
  // `TapHaptics` gives its haptic in a timeout after the click, which the tests run by hand.
  vi.useFakeTimers();
  device = createFakeDevice();
  // The Copy button uses this same controller, so its own haptic and that of a tap would end up in
  // one list of calls.
  const haptics = new HapticsController(device.preferences, device);
  render(
    <TapHaptics haptics={haptics}>
      <p>Background</p>
      <input aria-label="Amount" />
      <button type="button">Next</button>
      <button type="button" onClick={() => haptics.success()}>
        Copy
      </button>
    </TapHaptics>,
  );
});

afterEach(() => {
  vi.useRealTimers();
  cleanup();
});

/** What a browser tells of one finger, up to the click. */
function press(text: string, { lasts = 100, moves = 0 } = {}): void {
  const target = screen.getByText(text);
  const pointer = { isPrimary: true, pointerId: 7, clientY: 40 };
  const down = createEvent.pointerDown(target, { ...pointer, clientX: 20 });
  // The finger moves along x alone, so the distance measured is `moves` itself.
  const up = createEvent.pointerUp(target, { ...pointer, clientX: 20 + moves });
  // An event's `timeStamp` can't be assigned, so it is defined anew: a press that lasts 600 goes
  // from 1,000 to 1,600.
  Object.defineProperty(down, 'timeStamp', { value: 1_000 });
  Object.defineProperty(up, 'timeStamp', { value: 1_000 + lasts });
  fireEvent(target, down);
  fireEvent(target, up);
  fireEvent.click(target);
  vi.runAllTimers();
}

// A slip of 18 is still a tap and one of 20 is a drag, so the limit must lie between them. The
// default press of 100 ms is short enough, one of 600 ms is not.
test.each([
  { name: 'a tap', text: 'Next', felt: ['tap'] },
  { name: 'a tap that slips a little', text: 'Next', moves: 18, felt: ['tap'] },
  { name: 'a drag', text: 'Next', moves: 20, felt: [] },
  { name: 'a long press', text: 'Next', lasts: 600, felt: [] },
  { name: 'a tap on the background', text: 'Background', felt: [] },
  { name: 'a control with a haptic of its own', text: 'Copy', felt: ['success'] },
])('$name gives $felt', ({ text, felt, ...gesture }) => {
  press(text, gesture);
  expect(device.channels.calls.map(({ value }) => value)).toEqual(felt);
});

test('a click without a finger gives none', () => {
  press('Next');
  device.clock.advance(100);
  fireEvent.click(screen.getByText('Next'));
  vi.runAllTimers();
  // The one call comes from the press. Its click used up `isTap`, so the second click, with no
  // pointer events before it, starts no timeout.
  expect(device.channels.calls).toHaveLength(1);
});

test('only a tap beside the controls closes the keyboard', () => {
  const field = screen.getByLabelText('Amount');
  field.focus();
  press('Next');
  // Events fired by a test don't move the focus by themselves, so a change could come only from
  // the code under test.
  expect(document.activeElement).toBe(field);
  press('Background');
  expect(document.activeElement).toBe(document.body);
});
