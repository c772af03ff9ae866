import { test, vi } from 'vitest';
import { playOrders } from './orders/play_orders';

vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: (delayMs: number) => timers.delay(delayMs / 20) };
});

// `npm run payments -- 200 swaps` plays others, and more.
test.each([
  ['swaps', 1],
  ['swaps', 2],
  ['private-payments', 1],
  ['private-payments', 2],
  ['sales', 1],
  ['mixed-orders', 1],
] as const)('%s %i', (name, seed) => playOrders(name, seed));
