import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';

/** Opens the wallet and reads all of it: once at the beginning, and for "Retry" after an error. */
export class WalletHomeLoadRequested extends Value {}

/** Reads the wallet anew. With `syncFirst` it looks at the chain before that, where the wallet can be told to. */
export class WalletHomeRefreshed extends Value<{ syncFirst: boolean }> {}

/** The user pulls the screen down. */
export class WalletHomeResyncRequested extends Value {}

/** The app is in front again, or the device is online again. */
export class WalletHomeResumed extends Value {}

export class WalletHomeSyncStatusChanged extends Value<{ status: SyncStatus }> {}

export class WalletHomeEnabledAssetsChanged extends Value<{ enabledAssetIds: ReadonlySet<string> }> {}

/** The user drags the assets into another order: the ids of all that are listed. */
export class WalletHomeAssetsReordered extends Value<{ order: readonly string[] }> {}

export class WalletHomeAssetOrderChanged extends Value<{ order: readonly string[] }> {}

/** Prepares the shield. Its `shieldPlan` waits for one of the next two events. */
export class WalletHomeShieldRequested extends Value {}

export class WalletHomeShieldConfirmed extends Value {}

export class WalletHomeShieldCancelled extends Value {}

/** "Later": the offer comes back in a week. */
export class WalletHomeShieldSnoozed extends Value {}

export class WalletHomeMigrationStepRequested extends Value {}

/** `poolNotice` was shown and goes. */
export class WalletHomePoolNoticeShown extends Value {}

export type WalletHomeEvent =
  | WalletHomeLoadRequested
  | WalletHomeRefreshed
  | WalletHomeResyncRequested
  | WalletHomeResumed
  | WalletHomeSyncStatusChanged
  | WalletHomeEnabledAssetsChanged
  | WalletHomeAssetsReordered
  | WalletHomeAssetOrderChanged
  | WalletHomeShieldRequested
  | WalletHomeShieldConfirmed
  | WalletHomeShieldCancelled
  | WalletHomeShieldSnoozed
  | WalletHomeMigrationStepRequested
  | WalletHomePoolNoticeShown;
