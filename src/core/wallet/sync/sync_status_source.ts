import { ValueNotifier } from '#/toolkit/change_notifier';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import {
  EngineStoppedSyncStatus,
  NotConnectedSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '../sync_status';

/** What a wallet tells about its sync. */
export class SyncStatusSource {
  /** The latest look at the chain has failed, or gets to no end. The status stays until several have failed. */
  readonly isNodeInDoubt = new ValueNotifier(false);
  readonly #stream = new BroadcastStream<SyncStatus>();
  #current: SyncStatus = NotConnectedSyncStatus.instance;
  #hasSyncedThisSession = false;

  get stream(): Stream<SyncStatus> {
    return this.#stream;
  }

  get current(): SyncStatus {
    return this.#current;
  }

  get hasSyncedThisSession(): boolean {
    return this.#hasSyncedThisSession;
  }

  emit(status: SyncStatus): void {
    if (this.#stream.isClosed || this.#current instanceof EngineStoppedSyncStatus) {
      return; // Another node or start changes nothing.
    }
    this.#current = status;
    this.#hasSyncedThisSession ||= status instanceof SyncedSyncStatus;
    this.#stream.emit(status);
  }

  /** Something happened between two passes. Before the first one everything is read anew anyway. */
  tellNews(): void {
    if (this.#current instanceof SyncedSyncStatus) {
      this.emit(SyncedSyncStatus.withNews);
    }
  }

  /** The history is read anew. */
  forgetSynced(): void {
    this.#hasSyncedThisSession = false;
  }

  close(): void {
    this.#hasSyncedThisSession = false;
    this.#stream.close();
  }
}
