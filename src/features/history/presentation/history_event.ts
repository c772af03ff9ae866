import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';

/** Reads the newest page, in place of what shows. */
export class HistoryStarted extends Value {}

/** Brings in what is new since the last read. */
export class HistoryRefreshed extends Value {}

export class HistoryNextPageRequested extends Value {}

export class HistorySyncStatusChanged extends Value<{ status: SyncStatus }> {}

export type HistoryEvent =
  HistoryStarted | HistoryRefreshed | HistoryNextPageRequested | HistorySyncStatusChanged;
