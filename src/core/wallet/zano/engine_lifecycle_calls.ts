import type { EngineProcess, Engines } from '#/platform/engines/engines';
import { startTimer } from '#/toolkit/timers';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { engineLimits } from './engine_limits';
import { buildInvokePayload, decodeInvokeResponse } from './invoke_protocol';

interface EngineWatch {
  readonly hasWallet: () => boolean;
  /** The engine's process is gone, and all that it held. */
  readonly onEnded: () => void;
}

/**
 * One call into the engine each. Every answer is a text; an empty one says that the engine itself failed. Its process
 * starts with the first call, and anew with the first after it ended.
 */
export class EngineLifecycleCalls {
  readonly #engines: Engines;
  readonly #watch: EngineWatch;
  #process: Promise<EngineProcess> | null = null;

  constructor(engines: Engines, watch: EngineWatch) {
    this.#engines = engines;
    this.#watch = watch;
  }

  /** No daemon and no log of its own: each wallet is bound to a node when it is open. */
  init(folder: string): Promise<string> {
    return this.#change('ZANO_PlainWallet_init', '', folder, 0);
  }

  generate(path: string, password: string): Promise<string> {
    return this.#change('ZANO_PlainWallet_generate', path, password);
  }

  restore(seed: string, path: string, password: string, passphrase: string): Promise<string> {
    return this.#change('ZANO_PlainWallet_restore', seed, path, password, passphrase);
  }

  open(path: string, password: string): Promise<string> {
    return this.#change('ZANO_PlainWallet_open', path, password);
  }

  closeWallet(handle: number): Promise<string> {
    return this.#change('ZANO_PlainWallet_closeWallet', handle);
  }

  /** Drops the open wallet without saving it, and frees the calls that wait for it. */
  reset(): Promise<string> {
    return this.#change('ZANO_PlainWallet_reset');
  }

  getWalletInfo(handle: number): Promise<string> {
    return this.#call('ZANO_PlainWallet_getWalletInfo', handle);
  }

  getWalletStatus(handle: number): Promise<string> {
    return this.#call('ZANO_PlainWallet_getWalletStatus', handle);
  }

  getConnectivityStatus(): Promise<string> {
    return this.#call('ZANO_PlainWallet_getConnectivityStatus');
  }

  resetConnectionUrl(handle: number, url: string): Promise<string> {
    return this.#syncCall('reset_connection_url', handle, url);
  }

  runWallet(handle: number): Promise<string> {
    return this.#syncCall('run_wallet', handle, '{}');
  }

  async invoke(handle: number, method: string, params: JsonObject): Promise<JsonObject> {
    const reply = await this.#syncCall('invoke', handle, buildInvokePayload(method, params));
    return decodeInvokeResponse(reply, method);
  }

  #syncCall(method: string, handle: number, params: string): Promise<string> {
    return this.#call('ZANO_PlainWallet_syncCall', method, handle, params);
  }

  /** An engine that never ends such a call would keep out every wallet until the app is started again. */
  async #change(entryPoint: string, ...values: readonly unknown[]): Promise<string> {
    const cancel = startTimer(engineLimits.hopeless, () => {
      if (!this.#watch.hasWallet()) {
        AppLogger.w(`Zano engine never answered ${entryPoint}; ending its process.`);
        void this.#process?.then((process) => process.stop());
      }
    });
    try {
      return await this.#call(entryPoint, ...values);
    } finally {
      cancel();
    }
  }

  async #call(entryPoint: string, ...values: readonly unknown[]): Promise<string> {
    this.#process ??= this.#start();
    const process = await this.#process;
    return (await process.call(entryPoint, ...values)) as string;
  }

  async #start(): Promise<EngineProcess> {
    try {
      const process = await this.#engines.start('zano');
      void process.ended.then(() => {
        this.#process = null;
        this.#watch.onEnded();
      });
      return process;
    } catch (error) {
      this.#process = null;
      throw error;
    }
  }
}
