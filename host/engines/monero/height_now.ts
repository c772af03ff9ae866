import type { MoneroWalletFull } from 'monero-ts';

/** What the library keeps to itself, because it answers all calls in their order. */
interface Inside {
  readonly module: { get_height(wallet: unknown, tell: (height: number) => void): void };
  readonly cppAddress: unknown;
}

/** How far the wallet has scanned, asked in the middle of a scan. */
export function heightNow(wallet: MoneroWalletFull): number {
  const { module, cppAddress } = wallet as unknown as Inside;
  let height = 0;
  module.get_height(cppAddress, (told) => {
    height = told;
  });
  return height;
}
