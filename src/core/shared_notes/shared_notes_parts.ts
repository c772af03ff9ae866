import type { DeviceClock } from '#/platform/clock/device_clock';
import type { HttpClientFactory } from '#/platform/http/http_client';
import type { SharedNotesDataSource } from '../database/shared_notes_data_source';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import type { StorageLosses } from '../storage/storage_losses';
import type { SharedNotesConfigStore } from './shared_notes_config_store';

/** A note as this device keeps it for itself. */
export interface LocalNoteSnapshot {
  readonly txId: string;
  readonly note: string;
  /** Milliseconds since 1970. */
  readonly updatedAt: number;
}

/** In milliseconds. */
export interface SharedNotesIntervals {
  /** From one pass to the next. */
  readonly pass: number;
  /** From the last of several edits until they are sent. */
  readonly editPause: number;
  readonly betweenPulls: number;
  /** Between two batches that a pass sends. */
  readonly betweenBatches: number;
  /** The same when all notes that a wallet has go up. */
  readonly betweenUploads: number;
}

export const usualIntervals: SharedNotesIntervals = {
  pass: 15_000,
  editPause: 2_000,
  betweenPulls: 5_000,
  betweenBatches: 1_000,
  betweenUploads: 3_500,
};

export interface SharedNotesParts {
  readonly session: Pick<WalletSessionManager, 'addListener' | 'wallet' | 'walletId'>;
  readonly config: SharedNotesConfigStore;
  readonly store: SharedNotesDataSource;
  readonly http: HttpClientFactory;
  /** Of the server. Empty: there is none. */
  readonly apiUrl: string;
  readonly clock: DeviceClock;
  readonly loadLocalNotes: (walletId: string) => Promise<readonly LocalNoteSnapshot[]>;
  readonly losses: Pick<StorageLosses, 'report'>;
}
