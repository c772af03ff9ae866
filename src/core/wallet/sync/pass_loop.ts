import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer, startTimer } from '#/toolkit/timers';
import type { CoinType } from '../../coins/coin_type';
import type { NodeFailover } from '../../nodes/node_failover';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import { ConnectingSyncStatus, FailedSyncStatus, SyncedSyncStatus, type SyncStatus } from '../sync_status';
import { NodeRotation } from './node_rotation';
import type { SyncStatusSource } from './sync_status_source';
import { syncTrouble } from './sync_trouble';

const failuresToAct = 3;
const newsPauseMs = 1_000;
/** Nodes that are well mostly take less for a whole pass. A long scan does no harm: its node goes on answering others. */
const patienceMs = 10_000;

/**
 * What a failed pass says of its node: "wrong" is left at once, "doubtful" after three such passes in a row, and with a
 * "fine" one the pass got on all the same.
 */
export type NodeVerdict = 'doubtful' | 'wrong' | 'fine';

export interface PassLoopParts {
  readonly coin: CoinType;
  readonly periodMs: number;
  /** The node to begin with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly statuses: SyncStatusSource;
  /**
   * One look at the chain, at the loop's `nodeUrl`. Whoever has waited asks `isCurrent`, which is false for good once the
   * wallet is closed, in the background or at another node, and gives null then.
   */
  readonly pass: (isCurrent: () => boolean) => Promise<SyncStatus | null>;
  /** Default: "doubtful". */
  readonly judge?: (error: unknown) => NodeVerdict;
  /**
   * Runs after a failure, before another node, in the background and at the end: the next pass connects and checks the
   * node anew. Where payments go the same way, only forget the connection. Closing it would cut them off.
   */
  readonly dropConnection: () => void;
  /** What was seen of the node before, or is listened to there, counts no more. */
  readonly onNodeChanged?: () => void;
}

/** Runs a wallet's passes, one at a time, and leads it to another node when three in a row have failed. */
export class PassLoop {
  readonly #parts: PassLoopParts;
  readonly #rotation: NodeRotation;
  #nodeUrl: string;
  /** Rises with everything that makes a running pass worthless. */
  #generation = 0;
  /** Something happened since the last pass began. */
  #isDue = true;
  #isPassing = false;
  #isPaused = false;
  #isClosed = false;
  #running: Promise<void> | null = null;
  /** Of the next pass that isn't overtaken. */
  #end = Promise.withResolvers<void>();
  #moving: Promise<boolean> | null = null;
  #failures = 0;
  #cancelTimer: Cancel | null = null;
  #cancelNews: Cancel = () => {};

  constructor(parts: PassLoopParts) {
    this.#parts = parts;
    this.#nodeUrl = parts.nodeUrl;
    this.#rotation = new NodeRotation(parts.nodeFailover);
  }

  get nodeUrl(): string {
    return this.#nodeUrl;
  }

  /** The next pass goes there. */
  connectToNode(url: string): void {
    this.#rotation.forget();
    this.#bind(url);
  }

  start(): void {
    if (!this.#isClosed) {
      this.#isPaused = false;
      this.#cancelTimer?.();
      this.#cancelTimer = startPeriodicTimer(this.#parts.periodMs, () => void this.#run());
      void this.#run();
    }
  }

  /** For a history that is to be read anew: a pass that runs already doesn't count. */
  restart(): void {
    this.#overtake();
    this.start();
  }

  pause(): void {
    this.#isPaused = true;
    this.#stop();
  }

  resume(): void {
    if (this.#isPaused) {
      this.start();
    }
  }

  close(): void {
    this.#isClosed = true;
    this.#stop();
    this.#tellEnd();
  }

  /** The chain has something new. A pass that runs already is followed by one more. */
  request(): void {
    this.#isDue = true;
    void this.#run();
  }

  /** The same for news that come in bursts: it waits until a second has passed without any. */
  requestSoon(): void {
    this.#cancelNews();
    this.#cancelNews = startTimer(newsPauseMs, () => this.request());
  }

  /** Runs a pass and waits for it. If that one leads to another node, it waits for the first pass there too. */
  async syncNow(): Promise<void> {
    while (this.#running || this.#moving) {
      await (this.#running ?? this.#moving);
    }
    await this.#run();
    await this.whenIdle();
  }

  /**
   * Waits until a pass has got to its end, well or badly. One that is overtaken doesn't count, because another follows it,
   * if only after a stay in the background. Without any to come soon there is no wait.
   */
  async nextEnd(): Promise<void> {
    if (this.#cancelTimer && (this.#isPassing || this.#isDue)) {
      await this.#end.promise;
    }
  }

  async whenIdle(): Promise<void> {
    while (this.#running) {
      await this.#running;
    }
  }

  /** Runs work beside which there may be no pass, and no other such work. */
  async exclusive<T>(work: () => Promise<T>): Promise<T> {
    // Not `whenIdle`: between its end and the next line others could begin.
    while (this.#running) {
      await this.#running;
    }
    try {
      return await this.#hold(work);
    } finally {
      this.#runIfDue();
    }
  }

  /**
   * Leaves the node and gives whether the wallet is at another one now. Who asks while it is on its way joins in. A
   * sender that wants to try again there first leaves out the pass.
   */
  async failOver({ runsPass = true } = {}): Promise<boolean> {
    if (!this.#isActive) {
      return false;
    }
    this.#moving ??= this.#move().finally(() => {
      this.#moving = null;
    });
    const hasMoved = await this.#moving;
    if (runsPass) {
      this.#runIfDue();
    }
    return hasMoved;
  }

  get #isActive(): boolean {
    return !this.#isClosed && !this.#isPaused;
  }

  /** Nothing while a pass or a change of node runs. Never rejects. */
  async #run(): Promise<void> {
    if (!this.#isActive || this.#running || this.#moving) {
      return;
    }
    const isToLeave = await this.#hold(() => this.#pass());
    if (isToLeave) {
      await this.failOver();
    } else {
      this.#runIfDue();
    }
  }

  #runIfDue(): void {
    if (this.#isDue && this.#cancelTimer) {
      void this.#run();
    }
  }

  /** Whether the node is to be left. */
  async #pass(): Promise<boolean> {
    this.#isDue = false;
    this.#isPassing = true;
    const generation = this.#generation;
    const isCurrent = () => generation === this.#generation;
    const { isNodeInDoubt } = this.#parts.statuses;
    const cancelDoubt = startTimer(patienceMs, () => {
      isNodeInDoubt.value ||= isCurrent();
    });
    try {
      const status = await this.#parts.pass(isCurrent);
      if (status && isCurrent()) {
        this.#onSuccess(status);
      }
      return false;
    } catch (error) {
      return isCurrent() && this.#onFailure(error);
    } finally {
      this.#isPassing = false;
      cancelDoubt();
      if (isCurrent()) {
        this.#tellEnd();
      }
    }
  }

  #onSuccess(status: SyncStatus): void {
    this.#failures = 0;
    this.#parts.statuses.isNodeInDoubt.value = false;
    if (status instanceof SyncedSyncStatus) {
      this.#rotation.forget();
    }
    this.#parts.statuses.emit(status);
  }

  #onFailure(error: unknown): boolean {
    const { coin, dropConnection, judge, statuses } = this.#parts;
    // What is new is seen by the next one anyway.
    this.#isDue = false;
    this.#cancelNews();
    dropConnection();
    const verdict = judge?.(error) ?? 'doubtful';
    statuses.isNodeInDoubt.value = verdict !== 'fine';
    this.#failures = { fine: 0, doubtful: this.#failures + 1, wrong: failuresToAct }[verdict];
    if (verdict === 'fine') {
      this.#rotation.forget();
    }
    AppLogger.d(`${coin.displayName} sync failed (${this.#failures}/${failuresToAct}): ${error}`);
    if (this.#failures < failuresToAct) {
      return false;
    }
    const circumstances = { coin, nodeUrl: this.#nodeUrl, isWrongNetwork: verdict === 'wrong' };
    statuses.emit(new FailedSyncStatus(syncTrouble(error, circumstances)));
    return true;
  }

  #tellEnd(): void {
    const { resolve } = this.#end;
    this.#end = Promise.withResolvers<void>();
    resolve();
  }

  async #move(): Promise<boolean> {
    const { displayName } = this.#parts.coin;
    const generation = this.#generation;
    const left = this.#nodeUrl;
    try {
      const next = await this.#rotation.leave(left);
      if (generation !== this.#generation) {
        return this.#isActive && this.#nodeUrl !== left; // Somebody chose a node meanwhile, which stays.
      }
      if (next === null) {
        AppLogger.i(
          `${displayName} node failover: no healthy replacement answered; staying on ${nodeHost(left)}`,
        );
        return false;
      }
      AppLogger.i(`${displayName} node failover: ${nodeHost(left)} → ${nodeHost(next)}`);
      this.#bind(next);
      return true;
    } catch (error) {
      AppLogger.e(`${displayName} node failover failed`, error);
      return false;
    }
  }

  #bind(url: string): void {
    this.#nodeUrl = url;
    this.#failures = 0;
    this.#overtake();
    this.#parts.dropConnection();
    this.#parts.onNodeChanged?.();
    this.#parts.statuses.isNodeInDoubt.value = false;
    this.#parts.statuses.emit(ConnectingSyncStatus.instance);
  }

  #overtake(): void {
    this.#generation += 1;
    this.#isDue = true;
    this.#cancelNews();
  }

  #stop(): void {
    this.#overtake();
    this.#cancelTimer?.();
    this.#cancelTimer = null;
    this.#parts.dropConnection();
  }

  async #hold<T>(work: () => Promise<T>): Promise<T> {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.#running = promise;
    try {
      return await work();
    } finally {
      this.#running = null;
      resolve();
    }
  }
}
