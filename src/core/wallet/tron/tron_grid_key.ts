import { HttpFailure } from '#/platform/http/http_client';
import { AppLogger } from '../../utils/logger';
import { isTronGridHost } from './is_tron_grid_host';

/** The user's key for TronGrid. Nobody else gets it, and once refused it is never sent again. */
export class TronGridKey {
  #key: string | null;

  constructor(key: string, address: string) {
    this.#key = key !== '' && isTronGridHost(address) ? key : null;
  }

  /** Sends the request with the key, and once more without it when TronGrid refuses that. */
  async use<T>(send: (headers: Readonly<Record<string, string>>) => Promise<T>): Promise<T> {
    const key = this.#key;
    if (key === null) {
      return send({});
    }
    try {
      return await send({ 'TRON-PRO-API-KEY': key });
    } catch (error) {
      if (!(error instanceof HttpFailure) || error.status !== 401) {
        throw error;
      }
      AppLogger.w('TronGrid refuses the key of the settings. It is asked without one from now on.');
      this.#key = null;
      return send({});
    }
  }
}
