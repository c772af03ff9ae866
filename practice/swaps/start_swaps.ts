import { onTestFinished } from 'vitest';
import { startServer } from '../servers/start_server';
import { SwapServer } from './swap_server';
import type { PayingChains } from './swap_side';

/**
 * A server that ends with the running test. `settings` lead the app to it. With `stepMs` its orders go on by themselves, else
 * with `advance`.
 */
export async function startSwaps(chains: PayingChains, { stepMs = 0 } = {}) {
  const swaps = await startServer(new SwapServer({ chains }));
  // The contracts are there from now on.
  await swaps.advance();
  if (stepMs > 0) {
    const timer = setInterval(() => void swaps.advance(), stepMs);
    onTestFinished(() => clearInterval(timer));
  }
  return { swaps, settings: swaps.settings };
}
