// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { AmountKeypad } from './amount_keypad';
import { GradientToggle } from './gradient_toggle';
import { SegmentedPillControl } from './segmented_pill_control';
import { ZareriCtaButton } from './zareri_cta_button';

// Takes the rendered controls out of the document, or a search by role in the next test would find
// the old ones too.
afterEach(cleanup);

test('each key of the keypad tells its name, and the decimal key only where decimals are allowed', () => {
  const onKey = vi.fn();
  const keypad = (allowDecimal: boolean) => (
    <AmountKeypad
      onKey={onKey}
      allowDecimal={allowDecimal}
      decimalLabel="Decimal point"
      deleteLabel="Delete"
    />
  );
  const { rerender } = render(keypad(false));
  // The name must match in full and belong to exactly one button, or the search throws. Each press
  // therefore checks the spoken label as well.
  const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
  // With decimals off this key has no handler and is disabled, so the click reaches nothing.
  press('Decimal point');
  expect(onKey).not.toHaveBeenCalled();
  rerender(keypad(true));
  for (const name of ['7', 'Decimal point', '0', 'Delete']) {
    press(name);
  }
  // The keypad reports names of keys, not characters: "7" arrives as "seven". Flattening the calls
  // also shows any extra argument.
  expect(onKey.mock.calls.flat()).toEqual(['seven', 'decimal', 'zero', 'backspace']);
});

test('a keyboard types the amount too, and Enter presses nothing that it was typed with', () => {
  const [onKey, onEnter, onPaste] = [vi.fn(), vi.fn(), vi.fn()];
  const labels = { decimalLabel: 'Decimal point', deleteLabel: 'Delete' };
  const handlers = { onKey, onEnter, onPaste };
  const { container, rerender } = render(<AmountKeypad {...handlers} allowDecimal {...labels} />);
  // Keys go to whatever has the focus, as they do in a browser, and bubble up from there.
  const type = (key: string, init = {}) =>
    fireEvent.keyDown(document.activeElement ?? window, { key, ...init });
  const seven = screen.getByRole('button', { name: '7' });
  // Enter on a focused key belongs to that key. If it also went on, one press would do two things.
  seven.focus();
  type('Enter'); // The browser presses the key.
  expect(onEnter).not.toHaveBeenCalled();
  // Once an amount is being typed, Enter goes on, even though a key had the focus before. Ctrl+5
  // is a shortcut and no digit, a comma counts as the decimal key, and an Enter that is held does
  // not go on twice.
  type('2');
  type('5', { ctrlKey: true });
  type(',');
  type('Enter');
  type('Enter', { repeat: true });
  expect(onEnter).toHaveBeenCalledOnce();
  // Pasting counts as typing: with the focus back on a key, the Enter after it still goes on.
  seven.focus();
  fireEvent.paste(seven);
  type('Enter');
  expect(onEnter).toHaveBeenCalledTimes(2);
  // A paste into another field is that field's own, so the count stays at one.
  fireEvent.paste(container.appendChild(document.createElement('input')));
  expect(onPaste).toHaveBeenCalledOnce();
  // Without `onEnter` and `onPaste` the keypad still has to work. The point is dropped as decimals
  // are off, which leaves "backspace" as the only new call.
  rerender(<AmountKeypad onKey={onKey} allowDecimal={false} {...labels} />);
  type('.');
  type('Enter');
  type('Backspace');
  expect(onKey.mock.calls.flat()).toEqual(['two', 'decimal', 'backspace']);
});

test('a busy call to action still runs the action that it is given', () => {
  const onPressed = vi.fn();
  // Busy changes the look and hides the icon, but does not block the press. Whoever wants it
  // blocked leaves out `onPressed`.
  render(<ZareriCtaButton label="Send" busy leadingSvg={<svg role="img" />} onPressed={onPressed} />);
  fireEvent.click(screen.getByRole('button', { name: 'Send' }));
  expect(onPressed).toHaveBeenCalledOnce();
  expect(screen.queryByRole('img')).toBeNull();
});

test('a call to action says why it takes no press, and is silent while it does what it was pressed for', () => {
  const { rerender } = render(<ZareriCtaButton label="Enter an amount" />);
  expect(screen.getByRole('status').textContent).toBe('Enter an amount');
  // The label could be pressed a moment ago and stays the same without its handler. That is no
  // reason to announce, so the status is empty until the label changes to "Sending…".
  rerender(<ZareriCtaButton label="Send" onPressed={() => {}} />);
  rerender(<ZareriCtaButton label="Send" />);
  expect(screen.getByRole('status').textContent).toBe('');
  rerender(<ZareriCtaButton label="Sending…" />);
  expect(screen.getByRole('status').textContent).toBe('Sending…');
  // A given reason is announced instead of the label.
  rerender(<ZareriCtaButton label="Review" reason="Enter an amount" />);
  expect(screen.getByRole('status').textContent).toBe('Enter an amount');
});

test('a toggle asks for the other value and stays as it is; the selected segment can be tapped again', () => {
  const onChanged = vi.fn();
  // The value is fixed here, so the switch must still be on at the end: it only asks for false and
  // leaves the change to its owner.
  render(<GradientToggle value semanticLabel="Sounds" onChanged={onChanged} />);
  render(<SegmentedPillControl selectedIndex={1} labels={['Send', 'Receive']} onChanged={onChanged} />);
  fireEvent.click(screen.getByRole('switch', { name: 'Sounds' }));
  fireEvent.click(screen.getByRole('button', { name: 'Receive' }));
  // Both controls share the mock, so this checks the order too. Segment 1 was selected already and
  // is reported again.
  expect(onChanged.mock.calls).toEqual([[false], [1]]);
  expect(screen.getByRole('switch', { checked: true })).toBeDefined();
});
