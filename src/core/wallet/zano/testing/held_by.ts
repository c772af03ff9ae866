import { coinsOf } from '../../../../../host/engines/zano/coins_of';
import type { Ledger } from '../../../../../host/engines/zano/ledger';

/** What an address has on the practice chain, whether it can be spent yet or not. */
export async function heldBy(ledger: Ledger, address: string): Promise<bigint> {
  const height = await ledger.height();
  const coins = coinsOf(address, ledger.transactionsOf(address), height);
  return coins.reduce((sum, { amount }) => sum + amount, 0n);
}
