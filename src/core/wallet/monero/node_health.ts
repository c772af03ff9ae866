import type { DeviceClock } from '#/platform/clock/device_clock';
import type { NodeHealthCheck } from '../../nodes/node_failover';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import type { NodeRotation } from '../sync/node_rotation';
import type { MoneroWorker } from './monero_worker';
import type { NodeLink } from './node_link';
import type { NodeObservations } from './node_observations';
import type { SyncLife } from './sync_life';

const MoneroFailoverTiming = {
  unhealthyBeforeProbe: 30_000,
  betweenProbes: 30_000,
  unhealthyBeforeFailover: 120_000,
  stalledBeforeFailover: 120_000,
  betweenStallFailovers: 180_000,
};

interface HealthParts {
  readonly worker: MoneroWorker;
  readonly life: SyncLife;
  readonly link: NodeLink;
  readonly rotation: NodeRotation;
  readonly isReachable: NodeHealthCheck;
  readonly clock: DeviceClock;
}

/** Leads the wallet away from a node that is gone, or with which the scan doesn't get on. */
export class NodeHealth {
  readonly #parts: HealthParts;
  #isProbing = false;
  #isFailingOver = false;
  #failedOverAt = Number.NEGATIVE_INFINITY;

  constructor(parts: HealthParts) {
    this.#parts = parts;
  }

  /** Looks at what was seen of the node. What has to be done goes on in the background. */
  check(): void {
    const { life, link } = this.#parts;
    const { observations } = link;
    const { unhealthyMs } = observations;
    if (!life.isActive || this.#isFailingOver) {
      return;
    }
    if (unhealthyMs >= MoneroFailoverTiming.unhealthyBeforeFailover) {
      void this.failOver(`daemon unhealthy for ${seconds(unhealthyMs)}s (backstop)`);
    } else if (unhealthyMs >= MoneroFailoverTiming.unhealthyBeforeProbe) {
      void this.#probe();
    } else if (this.#isStalled(observations)) {
      const { withoutProgressMs, walletHeight, daemonHeight } = observations;
      void this.failOver(
        `no scan progress for ${seconds(withoutProgressMs)}s at height ${walletHeight} (daemon ${daemonHeight})`,
      );
    }
  }

  /** Never rejects. */
  async failOver(reason: string): Promise<void> {
    const { life, link, clock } = this.#parts;
    if (this.#isFailingOver || !life.isActive) {
      return;
    }
    this.#isFailingOver = true;
    AppLogger.w(`Monero node failover: leaving ${nodeHost(link.url)} — ${reason}`);
    try {
      await this.#goToNext();
    } catch (error) {
      AppLogger.e('Monero node failover failed', error);
    } finally {
      this.#failedOverAt = clock.elapsed();
      this.#isFailingOver = false;
    }
  }

  async #goToNext(): Promise<void> {
    const { worker, life, link, rotation } = this.#parts;
    const { url, observations } = link;
    const next = await rotation.leave(url);
    // Bound anew meanwhile: somebody chose a node, which stays.
    if (life.isClosed || life.isPaused || observations !== link.observations) {
      return;
    }
    AppLogger.w(
      next === null
        ? `Monero node failover: no healthy replacement answered (offline or rotation exhausted); clearing the rotation and re-binding ${nodeHost(url)}`
        : `Monero node failover: ${nodeHost(url)} → ${nodeHost(next)}`,
    );
    await link.bind(next ?? url);
    if (!life.isClosed && !life.isPaused) {
      await worker.startRefresh();
    }
  }

  #isStalled(observations: NodeObservations): boolean {
    const { daemonConnected, daemonHeight, isSynchronized, walletHeight, withoutProgressMs } = observations;
    const isBehind = !isSynchronized && walletHeight !== null && walletHeight < daemonHeight;
    const sinceFailover = this.#parts.clock.elapsed() - this.#failedOverAt;
    return (
      daemonConnected === 1 &&
      isBehind &&
      withoutProgressMs >= MoneroFailoverTiming.stalledBeforeFailover &&
      sinceFailover >= MoneroFailoverTiming.betweenStallFailovers
    );
  }

  async #probe(): Promise<void> {
    const { life, link, isReachable } = this.#parts;
    const { url, observations } = link;
    if (this.#isProbing || !observations.mayProbe) {
      return;
    }
    this.#isProbing = true;
    const answers = await isReachable(url).catch(() => true); // A failed check proves nothing.
    this.#isProbing = false;
    const { unhealthyMs } = observations;
    if (
      !life.isActive ||
      observations !== link.observations ||
      unhealthyMs < MoneroFailoverTiming.unhealthyBeforeProbe
    ) {
      return;
    }
    if (answers) {
      observations.delayProbe(MoneroFailoverTiming.betweenProbes);
      AppLogger.i(
        `Monero node ${nodeHost(url)} answers the probe while the engine has been disconnected for ${seconds(unhealthyMs)}s; re-probing in ${seconds(MoneroFailoverTiming.betweenProbes)}s, failing over at ${seconds(MoneroFailoverTiming.unhealthyBeforeFailover)}s`,
      );
    } else {
      await this.failOver(
        `probe confirmed ${nodeHost(url)} unreachable after ${seconds(unhealthyMs)}s without a healthy sample`,
      );
    }
  }
}

function seconds(ms: number): number {
  return Math.trunc(ms / 1000);
}
