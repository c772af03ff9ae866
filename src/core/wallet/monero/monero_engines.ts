import type { Engines } from '#/platform/engines/engines';
import type { MoneroCalls } from '#/platform/engines/monero_calls';
import { token } from '#/toolkit/locator';
import { EngineBusyException } from '../../error/exceptions';
import { EngineStarter } from '../engine/engine_starter';
import type { MoneroApi } from './monero_api';

/**
 * Gives each Monero wallet an engine of its own, so that one that hangs can be ended without harm to another. There is
 * one instance for the whole app: it lets no two engines at the same files.
 */
export class MoneroEngines {
  readonly #starter: EngineStarter<MoneroCalls>;
  readonly #paths = new Set<string>();

  constructor(engines: Engines) {
    this.#starter = new EngineStarter(engines, 'monero');
  }

  /** Starts the engine of the next wallet, which is about to be opened. */
  warmUp(): void {
    this.#starter.warmUp();
  }

  /** Throws while an earlier engine is at the wallet of this path, which may still save it. Callers try again. */
  async start(path: string): Promise<MoneroApi> {
    if (this.#paths.has(path)) {
      throw new EngineBusyException('The wallet engine is still busy with the previous wallet');
    }
    this.#paths.add(path);
    try {
      const api = await this.#starter.take();
      void api.ended.then(() => this.#paths.delete(path));
      return api;
    } catch (error) {
      this.#paths.delete(path);
      throw error;
    }
  }
}

export const moneroEnginesToken = token<MoneroEngines>('MoneroEngines');
