import { SyncTroubleMessages } from '#/l10n/sync_trouble_messages';
import { AppException, WalletClosedException } from '../../error/exceptions';
import type { NodeFailover, NodeHealthCheck } from '../../nodes/node_failover';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { writeJson } from '../../utils/write_json';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { NodeRotation } from '../sync/node_rotation';
import { RepeatedPass } from '../sync/repeated_pass';
import type { SyncStatusSource } from '../sync/sync_status_source';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '../sync_status';
import { type EngineStatus, readEngineStatus } from './engine_status';
import { NodeLink } from './node_link';
import { NodeRecovery } from './node_recovery';
import type { RestoreScan } from './restore_scan';
import { StallWatchdog } from './stall_watchdog';
import { StatusReadFailures } from './status_read_failures';
import { SyncStatusReader } from './sync_status_reader';
import type { WalletLife } from './wallet_life';
import type { WalletWorker } from './wallet_worker';

const pollMs = 1_000;

const connecting = new ConnectingSyncStatus({
  stage: 'connecting',
  downloadSpeed: 0,
  walletHeight: 0,
  daemonHeight: 0,
  scanStartHeight: null,
});

interface SyncLoopParts {
  readonly worker: WalletWorker;
  readonly life: WalletLife;
  readonly restoreScan: RestoreScan;
  readonly statuses: SyncStatusSource;
  /** The node that the wallet begins with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly nodeHealthCheck: NodeHealthCheck;
  /** With each look at a synced wallet, and the latest block that it knows. */
  readonly onSynced: (height: number) => void;
}

/**
 * Follows the engine, which syncs by itself once its refresh loop runs, by asking for its status every second. A poll
 * that the engine answers late applies its answer then, unless the wallet was bound to a node meanwhile.
 */
export class ZanoSyncLoop {
  readonly #parts: SyncLoopParts;
  readonly #polls = new RepeatedPass(pollMs, () => void this.#poll());
  readonly #link: NodeLink;
  readonly #watchdog: StallWatchdog;
  readonly #readFailures: StatusReadFailures;
  readonly #reader: SyncStatusReader;
  #isPaused = false;
  /** The engine no longer has the wallet. */
  #isHalted = false;
  #isStoredSincePause = false;
  /** The engine's refresh loop was started since the wallet was bound to its node. */
  #isRunning = false;
  #wasSynced = false;
  /** Of the wallet, when screens last read it. */
  #toldHeight = 0;

  constructor(parts: SyncLoopParts) {
    const { worker, life, restoreScan } = parts;
    const rotation = new NodeRotation(parts.nodeFailover);
    const link = new NodeLink(worker, life, parts.nodeUrl);
    const onRestart = () => this.#reader.onRecovery();
    const recovery = new NodeRecovery({ worker, life, link, rotation, onRestart });
    const isReachable = parts.nodeHealthCheck;
    this.#parts = parts;
    this.#link = link;
    this.#watchdog = new StallWatchdog({ link, recovery, rotation, restoreScan, isReachable });
    this.#readFailures = new StatusReadFailures(this.#watchdog);
    this.#reader = new SyncStatusReader(restoreScan, this.#watchdog);
  }

  get isPaused(): boolean {
    return this.#isPaused;
  }

  get nodeUrl(): string {
    return this.#link.url;
  }

  /** The engine reads the chain, so that it may take long to let go of the wallet. */
  get isScanActive(): boolean {
    const { restoreScan, statuses } = this.#parts;
    return (
      restoreScan.isPending || statuses.current instanceof ScanningSyncStatus || this.#reader.isEngineActive
    );
  }

  /** Binds the wallet to a node. The sync has to be started afterwards. */
  async connectToNode(url: string): Promise<void> {
    this.#emit(connecting);
    if (await this.#link.bind(url)) {
      this.#watchdog.onBound();
      this.#reader.onBound();
      this.#isRunning = false;
      AppLogger.i(`ZanoFfiWallet bound to daemon node ${url}`);
      // It is for the log alone.
      this.#parts.worker.getConnectivityStatus().catch(() => {});
    }
  }

  async start(): Promise<void> {
    this.#isPaused = false;
    this.#isStoredSincePause = false;
    this.#isHalted = false;
    this.#reader.onStart();
    if (this.#parts.statuses.current instanceof FailedSyncStatus) {
      this.#emit(connecting);
    }
    // A node that the user is just choosing must not give way to the one from before.
    await this.#link.settled();
    if (!this.#link.isBound) {
      await this.connectToNode(this.#link.url);
    }
    if (!this.#isRunning) {
      this.#reader.onRun();
      await this.#parts.worker.runWallet();
      this.#isRunning = true;
    }
    this.#polls.stop();
    await this.#pollFromNowOn();
  }

  async rescan(): Promise<void> {
    this.#parts.statuses.forgetSynced();
    this.#reader.onRescan();
    this.#isRunning = false;
    await this.start();
  }

  /** The engine syncs on by itself. */
  async pause(): Promise<void> {
    if (this.#parts.life.isClosed || this.#isPaused) {
      return;
    }
    this.#isPaused = true;
    this.#polls.stop();
    AppLogger.i('ZanoFfiWallet: sync polls paused');
    this.#isStoredSincePause = this.#isWorthStoring && (await this.#parts.worker.storeQuietly('at pause'));
  }

  async resume(): Promise<void> {
    if (!this.#isPaused) {
      return;
    }
    this.#isPaused = false;
    this.#isStoredSincePause = false;
    if (this.#parts.life.isOpen && !this.#polls.isRunning) {
      await this.#pollFromNowOn();
      AppLogger.i('ZanoFfiWallet: sync polls resumed');
    }
  }

  stop(): void {
    this.#polls.stop();
  }

  /** Saves what the engine would not save in the short time that it has in the background. */
  async storeBeforeClose(): Promise<boolean> {
    const isNeeded = this.#isPaused && !this.#isStoredSincePause && this.#isWorthStoring;
    return isNeeded && this.#parts.worker.storeQuietly('on close');
  }

  get #isWorthStoring(): boolean {
    const { life, restoreScan } = this.#parts;
    return life.isOpen && this.#wasSynced && !restoreScan.isPending;
  }

  get #mayPoll(): boolean {
    return !this.#parts.life.isClosed && !this.#isPaused && !this.#isHalted;
  }

  async #pollFromNowOn(): Promise<void> {
    if (this.#mayPoll) {
      await this.#poll();
    }
    if (this.#mayPoll) {
      this.#polls.start();
    }
  }

  async #poll(): Promise<void> {
    const { life, worker } = this.#parts;
    const { generation } = this.#link;
    const isCurrent = () =>
      !life.isClosed && !this.#isHalted && !this.#link.isBinding && this.#link.generation === generation;
    if (!isCurrent()) {
      return;
    }
    try {
      const values = await worker.getWalletStatus();
      if (isCurrent()) {
        this.#readFailures.clear();
        await this.#apply(values, isCurrent);
      }
    } catch (error) {
      if (isCurrent()) {
        this.#onFailure(error);
      }
    }
  }

  async #apply(values: JsonObject, isCurrent: () => boolean): Promise<void> {
    const { restoreScan, worker } = this.#parts;
    const engine = readEngineStatus(values);
    const { shown, measured } = this.#reader.read(engine);
    AppLogger.d(`Zano raw status: ${writeJson(values)}`);
    logPoll(engine, shown);
    // A block brings payments, and unlocks others.
    const hasBlock = this.#wasSynced && engine.walletHeight > this.#toldHeight;
    this.#emit(shown instanceof SyncedSyncStatus && hasBlock ? SyncedSyncStatus.withNews : shown);
    this.#toldHeight = engine.walletHeight;
    const hasJustSynced = shown instanceof SyncedSyncStatus && !this.#wasSynced;
    this.#wasSynced = shown instanceof SyncedSyncStatus;
    if (this.#wasSynced) {
      this.#parts.onSynced(engine.walletHeight);
    }
    if (hasJustSynced && !restoreScan.isPending) {
      await worker.storeQuietly('after sync');
      if (!isCurrent()) {
        return;
      }
    }
    await this.#watchdog.check(engine, measured, this.#reader.isEngineActive);
  }

  #onFailure(error: unknown): void {
    if (error instanceof WalletClosedException) {
      this.#halt();
      AppLogger.w(`Zano sync poll stopped: the wallet handle is released (${error.message})`);
      return;
    }
    const message = error instanceof AppException ? error.message : 'Sync status read failed';
    if (error instanceof EngineStoppedException) {
      this.#halt(); // No node can help.
      this.#emit(new EngineStoppedSyncStatus(message));
    } else if (this.#readFailures.note(message, error)) {
      // What the engine complains of is in the log.
      this.#emit(new FailedSyncStatus(SyncTroubleMessages.unclear));
    }
  }

  #halt(): void {
    this.#isHalted = true;
    this.#polls.stop();
  }

  #emit(status: SyncStatus): void {
    if (status instanceof SyncedSyncStatus || status instanceof FailedSyncStatus) {
      this.#reader.onEnd();
    }
    this.#parts.statuses.emit(status === ConnectingSyncStatus.instance ? connecting : status);
  }
}

function logPoll(engine: EngineStatus, status: SyncStatus): void {
  const { walletHeight, daemonHeight, walletState, isInLongRefresh } = engine;
  const stage = status.detail ? ` (${status.detail.stage})` : '';
  AppLogger.i(
    `Zano sync poll: wallet=${walletHeight} daemon=${daemonHeight} state=${walletState} longRefresh=${isInLongRefresh} → ${status.constructor.name}${stage}`,
  );
}
