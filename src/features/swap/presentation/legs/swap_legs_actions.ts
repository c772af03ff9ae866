import type { SwapAmountSide, SwapDenomination, SwapRateType } from '../unified_swap_fields';

/** What the user can do on both sides of a swap. */
export interface SwapLegsActions {
  readonly pickAsset: (isFrom: boolean) => void;
  readonly flip: () => void;
  readonly max: () => void;
  readonly pasteAmount: () => void;
  readonly changeDenomination: (denomination: SwapDenomination) => void;
  readonly changeSide: (side: SwapAmountSide) => void;
  readonly changeRateType: (rateType: SwapRateType) => void;
  readonly showQuotes: () => void;
}
