import { AppLogger } from '../../utils/logger';
import type { MoneroDaemonSample, MoneroWorker } from './monero_worker';
import type { NodeHealth } from './node_health';
import type { NodeLink } from './node_link';
import type { NodeObservations } from './node_observations';
import type { SyncLife } from './sync_life';

interface DaemonSampleParts {
  readonly worker: MoneroWorker;
  readonly life: SyncLife;
  readonly link: NodeLink;
  readonly health: NodeHealth;
  /** Ends the polls when the error says that the engine no longer has the wallet. */
  readonly endsPolls: (error: unknown, poll: string) => boolean;
}

/** Asks the engine how its daemon is. */
export class DaemonSample {
  readonly #parts: DaemonSampleParts;
  #isRunning = false;

  constructor(parts: DaemonSampleParts) {
    this.#parts = parts;
  }

  /** Does nothing while the last one runs. Never rejects. */
  async run(): Promise<void> {
    const { life, link, health } = this.#parts;
    if (life.isClosed || life.isHalted || this.#isRunning) {
      return;
    }
    const seen = link.observations;
    this.#isRunning = true;
    const sample = await this.#read();
    this.#isRunning = false;
    if (sample && seen !== link.observations) {
      AppLogger.d(
        `Monero daemon sample discarded: it began before the last node switch (connected=${sample.connected} height=${sample.height})`,
      );
      if (life.isActive) {
        await this.run();
      }
      return;
    }
    if (sample) {
      note(sample, seen);
    }
    health.check();
  }

  async #read(): Promise<MoneroDaemonSample | null> {
    const { worker, life, endsPolls } = this.#parts;
    try {
      return await worker.daemonSample();
    } catch (error) {
      if (!life.isClosed && !endsPolls(error, 'daemon sample')) {
        AppLogger.d(`Monero daemon sample failed: ${error}`);
      }
      return null;
    }
  }
}

function note({ connected, height }: MoneroDaemonSample, seen: NodeObservations): void {
  seen.daemonConnected = connected;
  seen.daemonHeight = height;
  if (connected === 1 && height > 0) {
    seen.unhealthySamples = 0;
    seen.noteHealthy();
    return;
  }
  seen.unhealthySamples += 1;
  const unhealthyFor = Math.trunc(seen.unhealthyMs / 1000);
  AppLogger.d(
    `Monero daemon sample: connected=${connected} height=${height} (unhealthy for ${unhealthyFor}s)`,
  );
}
