import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';
import type { SwapAmountSide, SwapDenomination, SwapRateType } from './unified_swap_fields';

/** Opens the form, or the order that is still open. Also "Try again" after a failure. */
export class UnifiedSwapStarted extends Value {}

export class UnifiedSwapAssetSelected extends Value<{ asset: SwapAsset; isFrom: boolean }> {}

export class UnifiedSwapFlipped extends Value {}

export class UnifiedSwapAmountChanged extends Value<{ text: string }> {}

export class UnifiedSwapAmountSideChanged extends Value<{ side: SwapAmountSide }> {}

export class UnifiedSwapMaxRequested extends Value {}

/**
 * `afterRateSwitch`: the other kind of rate was tried already. `isRenewal`: the same was asked before, and what stands there
 * counts until the answer comes.
 */
export class UnifiedSwapQuoteRequested extends Value<{ afterRateSwitch: boolean; isRenewal?: boolean }> {}

export class UnifiedSwapRateTypeChanged extends Value<{ rateType: SwapRateType }> {}

export class UnifiedSwapDenominationChanged extends Value<{ denomination: SwapDenomination }> {}

export class UnifiedSwapCatalogueRequested extends Value {}

export class UnifiedSwapPricesRequested extends Value {}

export class UnifiedSwapProviderSelected extends Value<{ providerId: string }> {}

export class UnifiedSwapDestinationChanged extends Value<{ address: string }> {}

export class UnifiedSwapMemoChanged extends Value<{ memo: string }> {}

export class UnifiedSwapRefundChanged extends Value<{ address: string }> {}

/** "Review swap". Who pays from outside has nothing to review: it makes the order at once. */
export class UnifiedSwapReviewRequested extends Value {}

/** Back from the review to the form. */
export class UnifiedSwapEditRequested extends Value {}

/** "Confirm swap" */
export class UnifiedSwapConfirmed extends Value {}

/** "Try again" */
export class UnifiedSwapDepositRetried extends Value {}

/** The user pays what the order asks for now. `amount` is what they read: `orderAmount` of the failure. */
export class UnifiedSwapDepositAmountAccepted extends Value<{ amount: bigint }> {}

/** "Deposit anyway". `amount` is what they read: `bridgeValue` of the failure. */
export class UnifiedSwapBelowMarketAccepted extends Value<{ amount: bigint }> {}

export class UnifiedSwapStatusRefreshed extends Value {}

/** "New swap". An open order stays open in the history. */
export class UnifiedSwapReset extends Value {}

/** "Cancel": the order counts as cancelled here, and expires at its provider. */
export class UnifiedSwapCancelled extends Value {}

export class UnifiedSwapBalancesRefreshed extends Value {}

export class UnifiedSwapSyncStatusChanged extends Value<{ status: SyncStatus }> {}

export type UnifiedSwapEvent =
  | UnifiedSwapStarted
  | UnifiedSwapAssetSelected
  | UnifiedSwapFlipped
  | UnifiedSwapAmountChanged
  | UnifiedSwapAmountSideChanged
  | UnifiedSwapMaxRequested
  | UnifiedSwapQuoteRequested
  | UnifiedSwapRateTypeChanged
  | UnifiedSwapDenominationChanged
  | UnifiedSwapCatalogueRequested
  | UnifiedSwapPricesRequested
  | UnifiedSwapProviderSelected
  | UnifiedSwapDestinationChanged
  | UnifiedSwapMemoChanged
  | UnifiedSwapRefundChanged
  | UnifiedSwapReviewRequested
  | UnifiedSwapEditRequested
  | UnifiedSwapConfirmed
  | UnifiedSwapDepositRetried
  | UnifiedSwapDepositAmountAccepted
  | UnifiedSwapBelowMarketAccepted
  | UnifiedSwapStatusRefreshed
  | UnifiedSwapReset
  | UnifiedSwapCancelled
  | UnifiedSwapBalancesRefreshed
  | UnifiedSwapSyncStatusChanged;
