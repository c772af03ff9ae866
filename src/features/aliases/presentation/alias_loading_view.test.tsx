// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { AliasLoadingView } from './alias_loading_view';

afterEach(() => {
  // Unmounts while the fake timers are still in place.
  cleanup();
  vi.useRealTimers();
});

test('says why it is still there when the network is silent', () => {
  // Has to come before rendering, so that the wait runs on the fake clock.
  vi.useFakeTimers();
  render(<AliasLoadingView />);
  const reason = () => screen.queryByText('Still waiting for the Zano network…');
  act(() => vi.advanceTimersByTime(3000));
  expect(reason()).toBeNull();
  // Six seconds in all: the notice may come at any time after the third.
  act(() => vi.advanceTimersByTime(3000));
  expect(reason()).not.toBeNull();
});
