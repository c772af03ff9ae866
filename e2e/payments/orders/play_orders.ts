import { tellFaults } from '../play_run';
import { paymentWorlds } from '../worlds';
import { errandKinds } from './errand_kinds';
import type { OrderKind } from './order_kind';
import { OrderRun } from './order_run';

/** One run with orders of one kind. Each seed has another chain than the next. */
export function playOrders(name: OrderKind, seed: number): Promise<void> {
  const kind = errandKinds[name];
  const chains = kind.chains.filter((chain) => chain in paymentWorlds);
  const chain = chains[seed % chains.length] ?? '';
  return tellFaults(async (log) => {
    const world = await paymentWorlds[chain]?.();
    if (!world) {
      throw new Error(`Nobody here has "${name}"`);
    }
    log.push(`on ${chain}`);
    return OrderRun.play(seed, world, kind, log);
  });
}
