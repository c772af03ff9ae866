/*
 * Lists the filters of the asset picker in their order, each with a test that tells whether an
 * asset passes.
 */
import type { SwapAsset } from './swap_asset';

/** A filter of the asset picker. */
export interface SwapPickerChip {
  readonly code: string;
  readonly label: string;
  readonly matches: (asset: SwapAsset) => boolean;
}

export const swapPickerChips: readonly SwapPickerChip[] = [
  { code: 'all', label: 'All', matches: () => true },
  { code: 'stable', label: 'Stablecoins', matches: ({ category }) => category === 'stable' },
  ofNetwork('eth', 'Ethereum'),
  ofNetwork('trx', 'Tron'),
  ofNetwork('sol', 'Solana'),
  ofNetwork('bsc', 'BSC'),
];

function ofNetwork(code: string, label: string): SwapPickerChip {
  // Only the chip's code is put in capitals: 'eth' lets through an asset whose `chipCode` is
  // 'ETH'.
  return { code, label, matches: ({ chipCode }) => chipCode === code.toUpperCase() };
}
