import { test, vi } from 'vitest';
import { startMoneroPayments } from './monero_world';
import { playRun } from './play_run';

vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: (delayMs: number) => timers.delay(delayMs / 20) };
});

// `npm run payments -- 20 monero` plays others, and more.
test('monero', () => playRun(1, startMoneroPayments));
