import type { FileSystem } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import { writeJson } from '../../../utils/write_json';
import { readStateFile } from '../../read_state_file';
import type { SolanaState } from './solana_state';
import { solanaStateFromJson, solanaStateToJson } from './solana_state_json';

/** A JSON file beside the wallet's own, so that an opened wallet shows its last figures at once. */
export class SolanaStateStore {
  readonly #files: FileSystem;
  readonly #path: string;
  readonly #writes = new Turns();

  constructor(files: FileSystem, walletPath: string) {
    this.#files = files;
    this.#path = `${walletPath}.sol.json`;
  }

  /** Null when there is none that can be read. Never rejects. */
  read(): Promise<SolanaState | null> {
    return readStateFile(this.#files, this.#path, {
      fromJson: solanaStateFromJson,
      trouble: 'Solana state unreadable, starting afresh',
    });
  }

  /** What the state is when its turn comes is written. Rejects when that fails. */
  write(state: SolanaState): Promise<void> {
    return this.#writes.take(() => this.#files.writeText(this.#path, writeJson(solanaStateToJson(state))));
  }

  /** Waits for all that is to be written. */
  settled(): Promise<void> {
    return this.#writes.settled();
  }
}
