// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useRef, useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { noteEarlyDigits, takeEarlyDigits } from '#/toolkit/navigation/early_digits';
import { useDigitKeys } from './use_digit_keys';

/**
 * Each handler builds on the `text` of the last render, so two digits without a render between
 * them would lose the first. That makes it a check that the hook draws after each replayed key.
 */
function Amount({ onEnter }: { onEnter?: () => void }) {
  const [text, setText] = useState('');
  const view = useRef<HTMLOutputElement>(null);
  useDigitKeys(view, {
    onDigit: (digit) => setText(text + digit),
    onDecimal: () => setText(`${text}.`),
    onBackspace: () => setText(text.slice(0, -1)),
    onEnter,
  });
  return <output ref={view}>{text}</output>;
}

test('what is typed of a number while its keypad is on the way counts, once', async () => {
  onTestFinished(cleanup);
  onTestFinished(noteEarlyDigits());
  // The 7 goes with the Enter that follows it. Of the rest, Backspace takes the 6 away again,
  // which leaves 2.5.
  for (const key of ['7', 'Enter', '2', '.', '6', 'Backspace', '5']) {
    fireEvent.keyDown(document.body, { key });
  }
  render(<Amount />);
  await screen.findByText('2.5');
  // The first keypad is listening by now and gets this 1. It must not be kept for the second one
  // as well, which has to stay empty.
  fireEvent.keyDown(document.body, { key: '1' });
  render(<Amount />);
  // Early digits are replayed from a timer, so an empty text proves nothing until that had time to
  // run.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(screen.getAllByRole('status').map(({ textContent }) => textContent)).toEqual(['2.51', '']);
});

test('digits that were typed while the keypad was drawn, and are heard of later, count', () => {
  onTestFinished(cleanup);
  onTestFinished(noteEarlyDigits());
  // Made before the render, these events carry a time stamp older than the hook's start. The
  // digits have to count nevertheless, the Enter must not.
  const late = ['4', 'Enter', '2'].map((key) => new KeyboardEvent('keydown', { key, bubbles: true }));
  const onEnter = vi.fn();
  render(<Amount onEnter={onEnter} />);
  for (const event of late) {
    fireEvent(document.body, event);
  }
  expect(screen.getByRole('status').textContent).toBe('42');
  expect(onEnter).not.toHaveBeenCalled();
});

test('a number waits as a whole or not at all, and for nothing that a tap opens', async () => {
  onTestFinished(cleanup);
  onTestFinished(noteEarlyDigits());
  const now = vi.spyOn(performance, 'now');
  onTestFinished(() => now.mockRestore());
  const type = (key: string, at: number) => {
    now.mockReturnValue(at);
    const event = new KeyboardEvent('keydown', { key, bubbles: true });
    Object.defineProperty(event, 'timeStamp', { value: at });
    fireEvent(document.body, event);
  };
  type('2', 100_000);
  type('5', 100_700);
  now.mockReturnValue(101_200);
  // The 2 is 1,200 ms old here but stays, because the 5 came only 500 ms ago. Alone at that age,
  // as below, it is dropped.
  expect(takeEarlyDigits().map(({ key }) => key)).toEqual(['2', '5']);
  type('2', 200_000);
  now.mockReturnValue(201_200);
  expect(takeEarlyDigits()).toEqual([]);
  type('2', 300_000);
  fireEvent.pointerDown(document.body);
  expect(takeEarlyDigits()).toEqual([]);
});
