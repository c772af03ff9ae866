// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { DateField } from './date_field';

// The browser's own calendar, which is missing here.
HTMLInputElement.prototype.showPicker = () => {};

// The clock and the time zone are global and would otherwise carry over into the next test.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// At 10:30 UTC on January 1 it is 00:30 on January 2 in Kiritimati, 14 hours ahead, and 23:30 on
// December 31 in Pago Pago, 11 hours behind. A latest day taken from UTC would be wrong in both.
test.each([
  ['Pacific/Kiritimati', '2027-01-02'],
  ['Pacific/Pago_Pago', '2026-12-31'],
])('in %s today is the latest day, and a day stays the day that was chosen', (zone, today) => {
  // Zone and clock are set before rendering, because the field works out today while it renders.
  vi.stubEnv('TZ', zone);
  vi.useFakeTimers({ now: new Date('2027-01-01T10:30Z') });
  const onChanged = vi.fn();
  const field = (value: Date | null) => (
    <DateField label="Created" value={value} first={new Date('2014-04-18')} onChanged={onChanged} />
  );
  const { container, rerender } = render(field(null));
  const calendar = container.querySelector<HTMLInputElement>('[type=date]');
  expect([calendar?.min, calendar?.max]).toEqual(['2014-04-18', today]);

  // A date without a time is read as midnight in UTC, which is also what the calendar's input
  // returns. Formatted in local time, it would show as April 30 in Pago Pago.
  const day = new Date('2020-05-01');
  if (calendar) {
    fireEvent.change(calendar, { target: { value: '2020-05-01' } });
  }
  expect(onChanged).toHaveBeenLastCalledWith(day);
  rerender(field(day));
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'Created' }).value).toBe('May 1, 2020');
  fireEvent.click(screen.getByRole('button', { name: 'Clear date' }));
  expect(onChanged).toHaveBeenLastCalledWith(null);
});

test('a second Enter, which the open calendar takes for today, chooses nothing and leaves it open', () => {
  vi.useFakeTimers();
  const [onChanged, showPicker] = [vi.fn(), vi.spyOn(HTMLInputElement.prototype, 'showPicker')];
  const { container } = render(
    <DateField label="Created" value={null} first={new Date(0)} onChanged={onChanged} />,
  );
  const calendar = container.querySelector<HTMLInputElement>('[type=date]') as HTMLInputElement;
  const chooseToday = () => fireEvent.change(calendar, { target: { value: calendar.max } });
  // Opening by key notes the time. Today arriving 300 ms later counts as unread, so nothing is
  // reported and a timer opens the calendar again: no change, two openings.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' });
  vi.advanceTimersByTime(300);
  chooseToday();
  vi.advanceTimersByTime(10);
  expect([onChanged.mock.calls.length, showPicker.mock.calls.length]).toEqual([0, 2]);
  // Counted from the second opening, which noted its time anew. The pause is over by now, so the
  // same day is accepted.
  vi.advanceTimersByTime(1_500); // Now it has been seen.
  chooseToday();
  expect(onChanged).toHaveBeenCalledExactlyOnceWith(new Date(calendar.max));
  // A quick hand that has opened it aims at what it sees.
  fireEvent.click(screen.getByRole('textbox'));
  // A click notes no time, so the same 300 ms that were too short after a key are enough here.
  vi.advanceTimersByTime(300);
  chooseToday();
  expect(onChanged).toHaveBeenCalledTimes(2);
});
