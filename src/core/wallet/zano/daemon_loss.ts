import { ConnectingSyncStatus, SyncedSyncStatus, type SyncStatus } from '../sync_status';
import type { EngineStatus } from './engine_status';

/** Engines mend short losses themselves. */
const pollsToBelieve = 8;

/**
 * An engine that has lost its daemon goes on telling the last height that it heard. A wallet that had synced would seem
 * so for ever, and nobody would look for another node.
 */
export class DaemonLoss {
  #polls = 0;

  judge(status: SyncStatus, { isDaemonConnected }: EngineStatus): SyncStatus {
    this.#polls = isDaemonConnected ? 0 : this.#polls + 1;
    const isLost = this.#polls >= pollsToBelieve;
    return isLost && status instanceof SyncedSyncStatus ? ConnectingSyncStatus.instance : status;
  }
}
