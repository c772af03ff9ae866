import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';
import type { RampFlow } from '../../domain/ramp_flow';
import type { RampReturn } from '../../domain/ramp_return';
import type { RampSession } from '../../domain/ramp_session';

/** Comes once, right after the state holder was made. */
export class RampStarted extends Value<{ flow: RampFlow; assetId: string | null }> {}

/** "Try again" after a failed load. */
export class RampRetried extends Value {}

export class RampFlowChanged extends Value<{ flow: RampFlow }> {}

export class RampAssetSelected extends Value<{ assetId: string }> {}

export class RampAmountChanged extends Value<{ text: string }> {}

export class RampMaxRequested extends Value {}

/** "Continue with MoonPay" */
export class RampContinuePressed extends Value {}

/** `result` is null when the user left the page before it came back. */
export class RampWidgetClosed extends Value<{ session: RampSession; result: RampReturn | null }> {}

/** "Send now", of a sale whose coins were not sent yet. */
export class RampDepositResumed extends Value<{ orderId: string }> {}

export class RampBannerDismissed extends Value<{ orderId: string }> {}

/** The user confirms what the deposit sheet shows. */
export class RampDepositConfirmed extends Value {}

/** The deposit sheet was closed without that. */
export class RampDepositDismissed extends Value {}

export class RampOrdersRefreshed extends Value {}

export class RampSyncStatusChanged extends Value<{ status: SyncStatus }> {}

export type RampEvent =
  | RampStarted
  | RampRetried
  | RampFlowChanged
  | RampAssetSelected
  | RampAmountChanged
  | RampMaxRequested
  | RampContinuePressed
  | RampWidgetClosed
  | RampDepositResumed
  | RampBannerDismissed
  | RampDepositConfirmed
  | RampDepositDismissed
  | RampOrdersRefreshed
  | RampSyncStatusChanged;
