import { onTestFinished, vi } from 'vitest';

/** Each call lets ten minutes pass for whoever measures a time in this test. */
export function newStopwatch(): () => void {
  const now = performance.now.bind(performance);
  let passed = 0;
  const spy = vi.spyOn(performance, 'now').mockImplementation(() => now() + passed);
  onTestFinished(() => spy.mockRestore());
  return () => {
    passed += 600_000;
  };
}
