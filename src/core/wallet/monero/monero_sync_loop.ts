/*
 * Keeps a Monero wallet's sync status current while the engine scans on its own. A height poll
 * runs every 2 seconds and a daemon sample every 10, and the two are started and stopped together.
 * A start either binds the first node and then starts the refresh, or starts the refresh directly;
 * both ways lead to #restartPolls. The loop shares one life object with its link, health, poll and
 * sample, and the paused, halted and closed flags on it decide whether the polls may run.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import { WalletClosedException } from '../../error/exceptions';
import type { NodeFailover, NodeHealthCheck } from '../../nodes/node_failover';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { NodeRotation } from '../sync/node_rotation';
import { RepeatedPass } from '../sync/repeated_pass';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { ConnectingSyncStatus, EngineStoppedSyncStatus, SyncedSyncStatus } from '../sync_status';
import { DaemonSample } from './daemon_sample';
import { HeightPoll } from './height_poll';
import type { MoneroWorker } from './monero_worker';
import { NodeHealth } from './node_health';
import { NodeLink } from './node_link';
import { SyncLife } from './sync_life';

const pollMs = 2_000;
const sampleMs = 10_000;

interface SyncLoopParts {
  readonly worker: MoneroWorker;
  readonly statuses: SyncStatusSource;
  readonly clock: DeviceClock;
  /** The node that the wallet begins with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly nodeHealthCheck: NodeHealthCheck;
  /** Comes with each look at the engine. */
  readonly onPoll: () => void;
}

/** Follows the engine, which scans the chain by itself, and looks after its node. */
export class MoneroSyncLoop {
  readonly #parts: SyncLoopParts;
  readonly #life = new SyncLife();
  readonly #rotation: NodeRotation;
  readonly #link: NodeLink;
  readonly #poll: HeightPoll;
  readonly #sample: DaemonSample;
  /**
   * The callback looks up #poll only when it runs, so this field can be initialised before the
   * constructor body assigns #poll.
   */
  readonly #polls = new RepeatedPass(pollMs, () => this.#look());
  readonly #samples = new RepeatedPass(sampleMs, () => void this.#sample.run());
  /**
   * Cleared by whichever comes first, start() or connectToNode(), so one request leads to at most
   * one deferred bind.
   */
  #bindsOnStart = false;
  /** The wallet was made here, and its scan start is still to be taken from the chain. */
  #isPinPending = false;
  /**
   * Set while the deferred bind is under way. start() then leaves the refresh and the polls to it,
   * and connectToNode() waits for it.
   */
  #firstStart: Promise<void> | null = null;

  constructor(services: SyncLoopParts) {
    this.#parts = services;
    const parts = { ...services, life: this.#life };
    const rotation = new NodeRotation(parts.nodeFailover);
    const link = new NodeLink({ ...parts, onBound: () => this.#sampleNewNode() });
    const health = new NodeHealth({ ...parts, link, rotation, isReachable: parts.nodeHealthCheck });
    const endsPolls = (error: unknown, poll: string) => this.#endsPolls(error, poll);
    this.#rotation = rotation;
    this.#link = link;
    this.#poll = new HeightPoll({ ...parts, link, rotation, health, endsPolls });
    this.#sample = new DaemonSample({ ...parts, link, health, endsPolls });
  }

  get nodeUrl(): string {
    return this.#link.url;
  }

  /** The wallet gets its node when the sync first starts. */
  bindOnStart({ isNewWallet }: { isNewWallet: boolean }): void {
    this.#bindsOnStart = true;
    this.#isPinPending = isNewWallet;
  }

  /**
   * Drops a bind that still waits for the first start, and lets one that is under way finish, so
   * that the two don't overlap. Unlike in the deferred bind, a failure reaches the caller.
   */
  async connectToNode(url: string): Promise<void> {
    this.#bindsOnStart = false;
    await this.#firstStart;
    this.#rotation.forget();
    await this.#link.bind(url);
    await this.#pinScanStart();
  }

  async start(): Promise<void> {
    const { worker } = this.#parts;
    if (this.#life.isClosed) {
      return;
    }
    // A start undoes a pause or a halt. Nothing here undoes isClosed.
    this.#life.isPaused = false;
    this.#life.isHalted = false;
    if (this.#bindsOnStart) {
      this.#bindsOnStart = false;
      // Not awaited, so start() returns while the node is still being bound.
      this.#firstStart = this.#bindThenSync();
    } else if (!this.#firstStart) {
      await worker.startRefresh();
      this.#restartPolls();
    }
  }

  /** The engine syncs on by itself. */
  async pause(): Promise<void> {
    const { worker, statuses } = this.#parts;
    if (this.#life.isClosed || this.#life.isPaused) {
      return;
    }
    this.#life.isPaused = true;
    this.#stop();
    AppLogger.i('Monero: sync polls paused');
    if (statuses.current instanceof SyncedSyncStatus) {
      await worker.storeQuietly();
    }
  }

  /**
   * Lighter than #restartPolls: the observations are kept and the status isn't set back to
   * connecting.
   */
  resume(): void {
    if (!this.#life.isPaused) {
      return;
    }
    this.#life.isPaused = false;
    if (this.#life.isActive && !this.#polls.isRunning) {
      // Nobody looked meanwhile.
      this.#link.observations.noteProgress();
      this.#startPolls();
      AppLogger.i('Monero: sync polls resumed');
    }
  }

  async rescan(): Promise<void> {
    const { worker, statuses } = this.#parts;
    AppLogger.i('Monero: reading the whole history anew');
    // Both traces of the synced state go before the engine begins again, so that readings from
    // before don't count for the new scan.
    statuses.forgetSynced();
    this.#link.observations.syncedReadings = 0;
    statuses.emit(ConnectingSyncStatus.instance);
    await worker.rescanFromGenesis();
    await this.start();
  }

  /**
   * A bind that ends after this doesn't revive the polls, because #restartPolls looks at isClosed.
   */
  close(): void {
    this.#life.isClosed = true;
    this.#stop();
  }

  #stop(): void {
    this.#polls.stop();
    this.#samples.stop();
  }

  /** Never rejects: what went wrong shows in the polls. */
  async #bindThenSync(): Promise<void> {
    const { worker } = this.#parts;
    const timer = new PhaseTimer();
    try {
      await this.#link.bind(this.#link.url);
      // Taken after the bind, because the chain tip comes from the daemon, and before the refresh,
      // so that scanning begins at the pinned height.
      await this.#pinScanStart();
      await worker.startRefresh();
      AppLogger.i(`perf.connect monero took=${timer.totalMs}ms`);
    } catch (error) {
      if (!this.#life.isClosed) {
        AppLogger.w(
          `Monero: binding the node or starting the refresh failed; the sync polls take it from here: ${error}`,
        );
      }
    }
    this.#firstStart = null;
    this.#restartPolls();
  }

  async #pinScanStart(): Promise<void> {
    const { worker, clock } = this.#parts;
    if (this.#isPinPending) {
      // Cleared before the await, so a second caller can't pin again meanwhile.
      this.#isPinPending = false;
      await worker.pinScanStartToChainTip(new Date(clock.now()));
    }
  }

  /**
   * The flags are checked here because a close or a pause may have come while the caller awaited
   * the engine.
   */
  #restartPolls(): void {
    const { statuses } = this.#parts;
    if (!this.#life.isClosed && !this.#life.isPaused) {
      this.#stop();
      this.#link.forgetObservations();
      statuses.emit(ConnectingSyncStatus.instance);
      this.#startPolls();
    }
  }

  #startPolls(): void {
    this.#polls.start();
    this.#samples.start();
    this.#look();
    void this.#sample.run();
  }

  #look(): void {
    void this.#poll.run();
    this.#parts.onPoll();
  }

  #sampleNewNode(): void {
    // Before the polls run no sample is needed, since #startPolls takes one itself.
    if (this.#samples.isRunning) {
      void this.#sample.run();
    }
  }

  /**
   * Tells a poll whether its error is final. Any error but these two gives false and stays with
   * the poll. Only a stopped engine is shown as a status; a closed wallet just ends the polls.
   */
  #endsPolls(error: unknown, poll: string): boolean {
    const hasStopped = error instanceof EngineStoppedException;
    if (!hasStopped && !(error instanceof WalletClosedException)) {
      return false;
    }
    this.#life.isHalted = true;
    this.#stop();
    AppLogger.w(`Monero ${poll} stopped: the wallet is released (${error.message})`);
    if (hasStopped) {
      this.#parts.statuses.emit(new EngineStoppedSyncStatus(error.message));
    }
    return true;
  }
}
