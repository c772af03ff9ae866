import type { FileSystem } from '#/platform/files/file_system';
import { isJsonObject } from '../../utils/json_object';
import { writeJson } from '../../utils/write_json';
import { readStateFile } from '../read_state_file';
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

  read(): Promise<UtxoState | null> {
    return readStateFile(this.#files, this.#path, {
      fromJson: (json) => utxoStateFromJson(isJsonObject(json) ? json : {}, 'Bitcoin Cash'),
      trouble: 'Bitcoin Cash state unreadable, starting afresh',
    });
  }

  async write(state: UtxoState): Promise<void> {
    await this.#files.writeText(this.#path, writeJson(utxoStateToJson(state)));
  }

  async close(): Promise<void> {}
}
