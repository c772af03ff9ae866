import { startServer } from '../servers/start_server';
import { SwapServer } from './swap_server';
import type { PayingChains } from './swap_side';

/** A server that ends with the running test. `settings` lead the app to it. */
export async function startSwaps(chains: PayingChains) {
  const swaps = await startServer(new SwapServer({ chains }));
  // The contracts are there from now on.
  await swaps.advance();
  return { swaps, settings: swaps.settings };
}
