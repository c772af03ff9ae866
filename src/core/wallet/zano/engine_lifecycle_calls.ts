import type { EngineProcess, Engines } from '#/platform/engines/engines';
import type { JsonObject } from '../../utils/json_object';
import { buildInvokePayload, decodeInvokeResponse } from './invoke_protocol';

/**
 * One call into the engine each. Every answer is a text; an empty one says that the engine itself failed. Its process
 * starts with the first call, and anew with the first after it ended.
 */
export class EngineLifecycleCalls {
  readonly #engines: Engines;
  readonly #onEnded: () => void;
  #process: Promise<EngineProcess> | null = null;

  constructor(engines: Engines, onEnded: () => void) {
    this.#engines = engines;
    this.#onEnded = onEnded;
  }

  /** No daemon and no log of its own: each wallet is bound to a node when it is open. */
  init(folder: string): Promise<string> {
    return this.#call('ZANO_PlainWallet_init', '', folder, 0);
  }

  generate(path: string, password: string): Promise<string> {
    return this.#call('ZANO_PlainWallet_generate', path, password);
  }

  restore(seed: string, path: string, password: string, passphrase: string): Promise<string> {
    return this.#call('ZANO_PlainWallet_restore', seed, path, password, passphrase);
  }

  open(path: string, password: string): Promise<string> {
    return this.#call('ZANO_PlainWallet_open', path, password);
  }

  closeWallet(handle: number): Promise<string> {
    return this.#call('ZANO_PlainWallet_closeWallet', handle);
  }

  /** Drops the open wallet without saving it, and frees the calls that wait for it. */
  reset(): Promise<string> {
    return this.#call('ZANO_PlainWallet_reset');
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
        this.#onEnded();
      });
      return process;
    } catch (error) {
      this.#process = null;
      throw error;
    }
  }
}
