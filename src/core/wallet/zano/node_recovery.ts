import { AppLogger } from '../../utils/logger';
import type { NodeRotation } from '../sync/node_rotation';
import type { NodeLink } from './node_link';
import type { WalletLife } from './wallet_life';
import type { WalletWorker } from './wallet_worker';

interface RecoveryParts {
  readonly worker: WalletWorker;
  readonly life: WalletLife;
  readonly link: NodeLink;
  readonly rotation: NodeRotation;
  /** Runs before the engine is told to start its scan again. */
  readonly onRestart: () => void;
}

/** Gets a sync going again, in one way at a time: what is asked for meanwhile is left out. Never rejects. */
export class NodeRecovery {
  readonly #parts: RecoveryParts;
  #isRunning = false;

  constructor(parts: RecoveryParts) {
    this.#parts = parts;
  }

  get isRunning(): boolean {
    return this.#isRunning;
  }

  /** Binds the same node again. */
  rebind(): Promise<void> {
    return this.#run(async ({ link, onRestart }) => {
      AppLogger.w(`ZanoFfiWallet sync stalled — re-binding daemon ${link.url} to resume scan`);
      onRestart();
      await link.restartAt(link.url);
    });
  }

  /** Starts the engine's refresh loop again. */
  rekick(): Promise<void> {
    return this.#run(async ({ worker, onRestart }) => {
      onRestart();
      await worker.runWallet();
    });
  }

  /** Goes to another node, or binds the same when there is none. */
  failOver(): Promise<void> {
    return this.#run(async ({ life, link, rotation, onRestart }) => {
      const { url, generation } = link;
      const next = await rotation.leave(url);
      if (life.isClosed || generation !== link.generation) {
        AppLogger.i('ZanoFfiWallet failover dropped: the wallet was closed or bound to a node meanwhile');
        return;
      }
      AppLogger.w(
        next === null
          ? `ZanoFfiWallet failover found no alternative to ${url} (offline or rotation exhausted); clearing rotation and re-binding`
          : `ZanoFfiWallet failing over from dead node ${url} to ${next}`,
      );
      onRestart();
      await link.restartAt(next ?? url);
    });
  }

  async #run(action: (parts: RecoveryParts) => Promise<void>): Promise<void> {
    const { life } = this.#parts;
    if (this.#isRunning || !life.isOpen || life.isClosed) {
      return;
    }
    this.#isRunning = true;
    try {
      await action(this.#parts);
    } catch (error) {
      AppLogger.e('ZanoFfiWallet: recovering the sync failed', error);
    } finally {
      this.#isRunning = false;
    }
  }
}
