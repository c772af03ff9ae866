import type { FileSystem } from '#/platform/files/file_system';
import { isJsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { parseJson } from '../../utils/parse_json';
import { writeJson } from '../../utils/write_json';
import type { UtxoState } from '../utxo/utxo_state';
import { utxoStateFromJson, utxoStateToJson } from '../utxo/utxo_state_json';
import type { UtxoStateStore } from '../utxo/utxo_state_store';

/** A JSON file beside the wallet's own. */
export class BitcoinCashStateStore implements UtxoStateStore {
  readonly #files: FileSystem;
  readonly #path: string;

  constructor(files: FileSystem, walletPath: string) {
    this.#files = files;
    this.#path = `${walletPath}.bch.json`;
  }

  async read(): Promise<UtxoState | null> {
    try {
      if (!(await this.#files.exists(this.#path))) {
        return null;
      }
      const json = parseJson(await this.#files.readText(this.#path));
      return utxoStateFromJson(isJsonObject(json) ? json : {}, 'Bitcoin Cash');
    } catch (error) {
      AppLogger.w(`Bitcoin Cash state unreadable, starting afresh: ${error}`);
      return null;
    }
  }

  async write(state: UtxoState): Promise<void> {
    await this.#files.writeText(this.#path, writeJson(utxoStateToJson(state)));
  }

  async close(): Promise<void> {}
}
