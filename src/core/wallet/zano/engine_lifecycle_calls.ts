import type { Engines } from '#/platform/engines/engines';
import { startTimer } from '#/toolkit/timers';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { EngineStarter } from '../engine/engine_starter';
import { engineLimits } from './engine_limits';
import { buildInvokePayload, decodeInvokeResponse } from './invoke_protocol';

interface EngineWatch {
  readonly hasWallet: () => boolean;
  /** The engine's process is gone, and all that it held. */
  readonly onEnded: () => void;
}

type ZanoCalls = Readonly<Record<string, (...values: readonly unknown[]) => string>>;

/** One call into the engine each. Every answer is a text; an empty one says that the engine itself failed. */
export class EngineLifecycleCalls {
  readonly #starter: EngineStarter<ZanoCalls>;
  readonly #hasWallet: () => boolean;

  constructor(engines: Engines, { hasWallet, onEnded }: EngineWatch) {
    this.#starter = new EngineStarter(engines, 'zano', onEnded);
    this.#hasWallet = hasWallet;
  }

  warmUp(): void {
    this.#starter.warmUp();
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
      if (!this.#hasWallet()) {
        AppLogger.w(`Zano engine never answered ${entryPoint}; ending its process.`);
        void this.#starter.get().then((api) => api.stop());
      }
    });
    try {
      return await this.#call(entryPoint, ...values);
    } finally {
      cancel();
    }
  }

  async #call(entryPoint: string, ...values: readonly unknown[]): Promise<string> {
    const api = await this.#starter.get();
    return api.call(entryPoint, ...values);
  }
}
