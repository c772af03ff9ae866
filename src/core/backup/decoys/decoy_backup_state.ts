import type { FileSystem } from '#/platform/files/file_system';
import { Value } from '#/toolkit/value';
import { errorType } from '../../utils/error_type';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { LocalStateFile } from '../folder/local_state_file';
import { textsIn } from '../sync/texts_in_json';

interface DecoyBackupFields {
  /** Fingerprints of deleted decoys, which the next backup leaves out. */
  readonly removals: ReadonlySet<string>;
  /** The next backup leaves all decoys out. */
  readonly purge: boolean;
  /** Fingerprints of the decoys that the newest backup holds. */
  readonly inBackup: ReadonlySet<string>;
}

export class DecoyBackupState extends Value<DecoyBackupFields> {
  static readonly initial = new DecoyBackupState({
    removals: new Set(),
    purge: false,
    inBackup: new Set(),
  });

  static fromJson({ inBackup, purge, removals }: JsonObject): DecoyBackupState {
    return new DecoyBackupState({
      removals: new Set(textsIn(removals)),
      purge: purge === true,
      inBackup: new Set(textsIn(inBackup)),
    });
  }

  toJson(): JsonObject {
    const { inBackup, purge, removals } = this;
    return { removals: [...removals].sort(), purge, inBackup: [...inBackup].sort() };
  }
}

/** Has no lock. */
export class DecoyBackupStateFile {
  readonly #file: LocalStateFile;

  /** `folder` is that of the decoys. */
  constructor(files: FileSystem, folder: string) {
    this.#file = new LocalStateFile(files, `${folder}/state/decoy_backup.json`, null);
  }

  /** A disk that can't be read keeps no backup of the real wallets up. */
  async read(): Promise<DecoyBackupState> {
    try {
      return DecoyBackupState.fromJson(await this.#file.read());
    } catch (error) {
      AppLogger.w(`CloudBackup: state unreadable (${errorType(error)}).`);
      return DecoyBackupState.initial;
    }
  }

  write(state: DecoyBackupState): Promise<void> {
    return this.#file.write(state.toJson());
  }

  delete(): Promise<void> {
    return this.#file.delete();
  }
}
