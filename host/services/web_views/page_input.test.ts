import { afterEach, expect, test, vi } from 'vitest';
import { inputCommand } from './page_input';

afterEach(() => {
  vi.useRealTimers();
});

test('a page hears when a finger moved, also after somebody has set the clock', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const heardAt = (time: number) => {
    const [, { timestamp }] = inputCommand({ kind: 'touch', phase: 'move', points: [], time }, 1);
    return Number(timestamp) * 1_000;
  };
  const before = heardAt(Date.now());
  vi.setSystemTime(Date.now() + 3_600_000);
  expect(heardAt(Date.now()) - before).toBeLessThan(10_000);
  expect(heardAt(Date.now() - 60_000)).toBeLessThan(before);
});
