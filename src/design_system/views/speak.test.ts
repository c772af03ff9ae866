// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { speak } from './speak';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The region is made by the first `speak` and stays in the body; before that this gives undefined.
 */
const heard = () => document.querySelector('[role=status]')?.textContent;

test('each text is news, the same one too, and none stays for who reads through the page later', () => {
  speak('Not enough ZANO');
  vi.advanceTimersByTime(100);
  expect(heard()).toBe('Not enough ZANO');
  speak('Not enough ZANO');
  expect(heard()).toBe('');
  vi.advanceTimersByTime(100);
  expect(heard()).toBe('Not enough ZANO');
  // The 5,000 ms count from when the text appeared, which was 100 ms after the call.
  vi.advanceTimersByTime(5_000);
  expect(heard()).toBe('');
});
