import type { Engines } from '#/platform/engines/engines';
import type { ZcashCalls } from '#/platform/engines/zcash_calls';
import { EngineBusyException, WalletException } from '../../error/exceptions';
import { answerWithin } from '../engine/answer_within';
import { EngineStarter } from '../engine/engine_starter';
import { complaintOf } from './ask_engine';
import type { ZcashApi } from './zcash_api';

const startLimitMs = 60_000;

/**
 * Gives each Zcash wallet an engine of its own, because what stops a scan stops all scans of its process. There is one
 * instance for the whole app: it lets no two engines at the same files.
 */
export class ZcashEngines {
  readonly #starter: EngineStarter<ZcashCalls>;
  readonly #ready = new WeakMap<ZcashApi, Promise<void>>();
  /** Those that have a wallet, by its path. */
  readonly #taken = new Map<string, ZcashApi | null>();

  constructor(
    engines: Engines,
    /** For what all wallets share. */
    readonly dataFolder: string,
  ) {
    this.#starter = new EngineStarter(engines, 'zcash');
  }

  /** Starts the engine of the next wallet, which is about to be opened. */
  warmUp(): void {
    this.#starter.warmUp();
  }

  /** For calls that need no wallet: an engine that runs already, if there is one. */
  async any(): Promise<ZcashApi> {
    const running = [...this.#taken.values()].find((api) => api && !api.hasEnded);
    return this.#prepare(running ?? (await this.#starter.get()));
  }

  /** Throws while an earlier engine is at the wallet of this path, which may still save it. Callers try again. */
  async start(path: string): Promise<ZcashApi> {
    if (this.#taken.has(path)) {
      throw new EngineBusyException('The wallet engine is still busy with the previous wallet');
    }
    this.#taken.set(path, null);
    try {
      const api = await this.#starter.take();
      this.#taken.set(path, api);
      void api.ended.then(() => this.#taken.delete(path));
      return await this.#prepare(api).catch(async (error) => {
        await api.stop();
        throw error;
      });
    } catch (error) {
      this.#taken.delete(path);
      throw error;
    }
  }

  async #prepare(api: ZcashApi): Promise<ZcashApi> {
    let ready = this.#ready.get(api);
    if (!ready) {
      ready = answerWithin(api.call('initialise', this.dataFolder), startLimitMs);
      this.#ready.set(api, ready);
    }
    try {
      await ready;
      return api;
    } catch (error) {
      this.#ready.delete(api);
      throw new WalletException(`Zcash core failed to initialise: ${complaintOf(error)}`);
    }
  }
}
