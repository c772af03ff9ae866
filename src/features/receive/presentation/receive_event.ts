/*
 * What ReceiveBloc reacts to: requests and choices from the page, and statuses from the wallet.
 */
import type { Asset } from '#/core/assets/asset';
import type { ReceiveAddressKind } from '#/core/wallet/receive_address_kind';
import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';

/**
 * Sent on opening and on retry, and by the bloc itself when a synced wallet has no address yet.
 */
export class ReceiveAddressRequested extends Value {}

export class ReceiveAssetSelected extends Value<{ asset: Asset }> {}

export class ReceiveAddressKindSelected extends Value<{ kind: ReceiveAddressKind }> {}

export class ReceiveSyncStatusChanged extends Value<{ status: SyncStatus }> {}

export type ReceiveEvent =
  ReceiveAddressRequested | ReceiveAssetSelected | ReceiveAddressKindSelected | ReceiveSyncStatusChanged;
