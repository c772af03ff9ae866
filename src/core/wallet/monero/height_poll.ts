import { CoinType } from '../../coins/coin_type';
import { AppLogger } from '../../utils/logger';
import type { NodeRotation } from '../sync/node_rotation';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { syncTrouble } from '../sync/sync_trouble';
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../sync_status';
import { moneroSyncStatusFor } from './monero_sync_status_for';
import type { MoneroSyncSnapshot, MoneroWorker } from './monero_worker';
import type { NodeHealth } from './node_health';
import type { NodeLink } from './node_link';
import type { NodeObservations } from './node_observations';
import type { SyncLife } from './sync_life';

const failuresToAct = 3;
const readingsToBelieve = 3;
const samplesToBelieve = 3;

interface HeightPollParts {
  readonly worker: MoneroWorker;
  readonly life: SyncLife;
  readonly statuses: SyncStatusSource;
  readonly link: NodeLink;
  readonly rotation: NodeRotation;
  readonly health: NodeHealth;
  /** Ends the polls when the error says that the engine no longer has the wallet. */
  readonly endsPolls: (error: unknown, poll: string) => boolean;
}

/** Asks the engine how far the wallet is, and tells people. */
export class HeightPoll {
  readonly #parts: HeightPollParts;
  #isRunning = false;

  constructor(parts: HeightPollParts) {
    this.#parts = parts;
  }

  /** Does nothing while the last one runs. Never rejects. */
  async run(): Promise<void> {
    const { life, worker } = this.#parts;
    if (life.isClosed || life.isHalted || this.#isRunning) {
      return;
    }
    this.#isRunning = true;
    try {
      const snapshot = await worker.syncSnapshot();
      if (!life.isClosed) {
        this.#onSnapshot(snapshot);
      }
    } catch (error) {
      if (!life.isClosed) {
        this.#onFailure(error);
      }
    } finally {
      this.#isRunning = false;
    }
  }

  #onSnapshot(snapshot: MoneroSyncSnapshot): void {
    const { link, rotation, health, statuses } = this.#parts;
    const seen = link.observations;
    const wasSynced = statuses.current instanceof SyncedSyncStatus;
    const hasBlock = seen.walletHeight !== null && snapshot.walletHeight > seen.walletHeight;
    seen.failedPolls = 0;
    if (hasBlock) {
      seen.noteProgress();
      rotation.forget();
    }
    seen.walletHeight = snapshot.walletHeight;
    seen.isSynchronized = snapshot.isSynchronized;
    this.#publish(snapshot);
    if (wasSynced && hasBlock) {
      statuses.tellNews(); // It brings payments, and unlocks others.
    }
    health.check();
  }

  #onFailure(error: unknown): void {
    const { link, statuses, health, endsPolls } = this.#parts;
    if (endsPolls(error, 'sync poll')) {
      return;
    }
    const seen = link.observations;
    seen.failedPolls += 1;
    AppLogger.d(`Monero height poll failed (${seen.failedPolls}/${failuresToAct}): ${error}`);
    if (seen.failedPolls < failuresToAct) {
      health.check();
      return;
    }
    const trouble = syncTrouble(error, { coin: CoinType.monero, nodeUrl: link.url });
    statuses.emit(new FailedSyncStatus(trouble));
    void health.failOver('sync reads failing');
  }

  #publish(snapshot: MoneroSyncSnapshot): void {
    const { link, rotation, statuses, worker } = this.#parts;
    const seen = link.observations;
    const status = moneroSyncStatusFor({ daemonHeight: seen.daemonHeight, ...snapshot });
    logPoll(snapshot, seen, status);
    const isSynced = status instanceof SyncedSyncStatus;
    seen.syncedReadings = isSynced ? seen.syncedReadings + 1 : 0;
    if (seen.syncedReadings >= readingsToBelieve) {
      rotation.forget();
    }
    if (!this.#isToKeep(status, seen)) {
      statuses.emit(status);
      if (isSynced) {
        void worker.storeQuietly();
      }
    }
  }

  /** Whether people go on seeing the status that they see now. */
  #isToKeep(status: SyncStatus, { syncedReadings, unhealthySamples }: NodeObservations): boolean {
    const { current } = this.#parts.statuses;
    const keeping = `keeping ${current.constructor.name}`;
    if (status instanceof SyncedSyncStatus) {
      if (syncedReadings < readingsToBelieve) {
        AppLogger.d(
          `Monero sync poll: synced unconfirmed (${syncedReadings}/${readingsToBelieve}); ${keeping}`,
        );
        return true;
      }
      return current instanceof SyncedSyncStatus;
    }
    if (!(status instanceof ConnectingSyncStatus)) {
      return false;
    }
    if (current instanceof SyncingSyncStatus && unhealthySamples < samplesToBelieve) {
      AppLogger.d(
        `Monero sync poll: daemon height unavailable (${unhealthySamples}/${samplesToBelieve}); ${keeping}`,
      );
      return true;
    }
    return current instanceof ConnectingSyncStatus;
  }
}

function logPoll(snapshot: MoneroSyncSnapshot, seen: NodeObservations, status: SyncStatus): void {
  const { walletHeight, refreshFromHeight, isSynchronized, isOk, error } = snapshot;
  const trouble = error && ` error=${error}`;
  AppLogger.i(
    `Monero sync poll: wallet=${walletHeight} daemon=${seen.daemonHeight} refreshFrom=${refreshFromHeight} synchronized=${isSynchronized} connected=${seen.daemonConnected} statusOk=${isOk}${trouble} → ${status.constructor.name}`,
  );
}
