import type { DeviceClock } from '#/platform/clock/device_clock';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { ConnectingSyncStatus } from '../sync_status';
import type { MoneroWorker } from './monero_worker';
import { NodeObservations } from './node_observations';

interface LinkParts {
  readonly worker: MoneroWorker;
  readonly statuses: SyncStatusSource;
  readonly clock: DeviceClock;
  readonly nodeUrl: string;
  readonly onBound: () => void;
}

/** The node that the wallet talks to, and what was seen of it. */
export class NodeLink {
  readonly #parts: LinkParts;
  #url: string;
  #observations: NodeObservations;

  constructor(parts: LinkParts) {
    this.#parts = parts;
    this.#url = parts.nodeUrl;
    this.#observations = new NodeObservations(parts.clock);
  }

  get url(): string {
    return this.#url;
  }

  /** Another object after each start of the polls, and before and after each bind: what was asked earlier is stale. */
  get observations(): NodeObservations {
    return this.#observations;
  }

  forgetObservations(): void {
    this.#observations = new NodeObservations(this.#parts.clock);
  }

  async bind(url: string): Promise<void> {
    const { worker, statuses, onBound } = this.#parts;
    this.#url = url;
    // While it binds, nobody may hold the silence of the node before against it.
    this.forgetObservations();
    statuses.emit(ConnectingSyncStatus.instance);
    await worker.connectToNode(url);
    this.forgetObservations();
    onBound();
  }
}
