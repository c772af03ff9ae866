import type { DeviceClock } from '#/platform/clock/device_clock';
import { engineNodeAddress } from '../../nodes/engine_node_address';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { ConnectingSyncStatus } from '../sync_status';
import type { MoneroWorker } from './monero_worker';
import { NodeObservations } from './node_observations';

interface LinkParts {
  readonly worker: MoneroWorker;
  readonly statuses: SyncStatusSource;
  readonly clock: DeviceClock;
  /** With its scheme. */
  readonly nodeAddress: string;
  readonly onBound: () => void;
}

/** The node that the wallet talks to, and what was seen of it. */
export class NodeLink {
  readonly #parts: LinkParts;
  #address: string;
  #observations: NodeObservations;

  constructor(parts: LinkParts) {
    this.#parts = parts;
    this.#address = parts.nodeAddress;
    this.#observations = new NodeObservations(parts.clock);
  }

  get address(): string {
    return this.#address;
  }

  /** Another object after each start of the polls, and before and after each bind: what was asked earlier is stale. */
  get observations(): NodeObservations {
    return this.#observations;
  }

  forgetObservations(): void {
    this.#observations = new NodeObservations(this.#parts.clock);
  }

  async bind(address: string): Promise<void> {
    const { worker, statuses, onBound } = this.#parts;
    this.#address = address;
    // While it binds, nobody may hold the silence of the node before against it.
    this.forgetObservations();
    statuses.emit(ConnectingSyncStatus.instance);
    await worker.connectToNode(engineNodeAddress(address));
    this.forgetObservations();
    onBound();
  }
}
