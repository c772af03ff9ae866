import { WalletException } from '../../error/exceptions';

const largest = 2n ** 63n - 1n;

/** The amount, when the engine's signed 64-bit integers can hold it. */
export function engineAmount(amount: bigint, label: string): bigint {
  if (amount < 0n || amount > largest) {
    throw new WalletException(`Zano ${label} does not fit in a 64-bit integer`);
  }
  return amount;
}
