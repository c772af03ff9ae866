import type { FileSystem } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import { jsonList } from '../../utils/json_list';
import { AppLogger } from '../../utils/logger';
import { writeJson } from '../../utils/write_json';
import { readStateFile } from '../read_state_file';
import { type TronLocalSend, tronLocalSendFromJson, tronLocalSendToJson } from './tron_local_send';

interface StoreParts {
  readonly files: FileSystem;
  readonly walletPath: string;
  /** Whoever closes a wallet may delete its files next. */
  readonly isClosed: () => boolean;
}

/** A JSON file beside the wallet's own. Neither reading nor writing ever rejects: a full disk is no reason not to pay. */
export class TronLocalSendStore {
  readonly #parts: StoreParts;
  readonly #path: string;
  readonly #writes = new Turns();

  constructor(parts: StoreParts) {
    this.#parts = parts;
    this.#path = `${parts.walletPath}.tron.json`;
  }

  async read(): Promise<readonly TronLocalSend[]> {
    const sends = await readStateFile(this.#parts.files, this.#path, {
      fromJson: (json) => jsonList(json).map(tronLocalSendFromJson),
      trouble: 'TRON: payments on their way could not be read',
    });
    return sends ?? [];
  }

  /** Writes what there is when its turn comes. */
  write(sends: () => readonly TronLocalSend[]): Promise<void> {
    const { files, isClosed } = this.#parts;
    return this.#writes.take(async () => {
      if (isClosed()) {
        return;
      }
      try {
        await files.writeText(this.#path, writeJson(sends().map(tronLocalSendToJson)));
      } catch (error) {
        AppLogger.w(`TRON: payments on their way could not be written down: ${error}`);
      }
    });
  }

  /** Waits for all that is to be written. */
  settled(): Promise<void> {
    return this.#writes.settled();
  }
}
