// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CloseIcon } from '../icons/icons';
import { PushScreenHeader } from './push_screen_header';

// Unmounts what a test rendered; otherwise `screen` would still find its buttons in the next one.
afterEach(cleanup);

test('the button says whether the screen goes back or closes, and is left out where neither is possible', () => {
  // Shared by both headers, so the two calls counted below are one click on each.
  const onBack = vi.fn();
  const { rerender } = render(<PushScreenHeader title="Send" onBack={onBack} />);
  fireEvent.click(screen.getByRole('button', { name: 'Back' }));
  // The name changes because the header compares the icon with `CloseIcon` itself; another icon
  // would keep the button's default name.
  rerender(<PushScreenHeader title="Aliases" onBack={onBack} backIcon={CloseIcon} />);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(onBack).toHaveBeenCalledTimes(2);
  rerender(<PushScreenHeader title="Creating wallet" />);
  expect(screen.queryByRole('button')).toBeNull();
});

test('a view below the title takes the place of the subtitle', () => {
  render(
    <PushScreenHeader
      title="Swap"
      subtitle="From any wallet"
      below={<button type="button">Savings</button>}
    />,
  );
  // `queryByText` gives null for a missing element, where `getByText` would throw.
  expect(screen.queryByText('From any wallet')).toBeNull();
  expect(screen.getByRole('button', { name: 'Savings' })).toBeDefined();
});
