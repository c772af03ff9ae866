import { type FileSystem, FileSystemError } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { letPageDraw } from '#/toolkit/let_page_draw';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';

const formatVersion = 1;

/**
 * One JSON object that the backup keeps on this device. A file that is missing, cut off or somebody else's reads as an
 * empty one, and the next write replaces it.
 *
 *     const file = new LocalStateFile(device.files, `${folder}/state/sync_state.json`, 'tw-backup-sync-state');
 *     const { state } = await file.read(); // undefined when there is none
 *     await file.write({ state: { enabled: true } });
 *
 * It has no lock and keeps nothing in memory.
 */
export class LocalStateFile {
  readonly #files: FileSystem;
  readonly #path: string;
  readonly #kind: string | null;

  /** `kind` tells the file from others. Null: it has no such mark, and any object is taken. */
  constructor(files: FileSystem, path: string, kind: string | null) {
    this.#files = files;
    this.#path = path;
    this.#kind = kind;
  }

  /** A disk that can't be read throws: that doesn't mean that there is nothing. */
  async read(): Promise<JsonObject> {
    const json = await this.#readJson();
    return isJsonObject(json) && (this.#kind === null || json.kind === this.#kind) ? json : {};
  }

  /**
   * Replaces the file in one step: a crash leaves the old one or the new one. What is kept in memory changes after it, so
   * that both stay alike when the disk is full.
   */
  async write(fields: JsonObject): Promise<void> {
    const marks = this.#kind === null ? {} : { kind: this.#kind, v: formatVersion };
    await this.#files.makeFolder(this.#path.slice(0, this.#path.lastIndexOf('/')));
    const text = JSON.stringify({ ...marks, ...fields });
    await letPageDraw();
    await this.#files.writeText(this.#path, text);
  }

  delete(): Promise<void> {
    return this.#files.delete(this.#path);
  }

  async #readJson(): Promise<unknown> {
    if (!(await this.#files.exists(this.#path))) {
      return null;
    }
    try {
      return parseJson(await this.#files.readText(this.#path));
    } catch (error) {
      if (isDamaged(error)) {
        return null;
      }
      throw error;
    }
  }
}

function isDamaged(error: unknown): boolean {
  return (
    error instanceof FormatException || (error instanceof FileSystemError && error.code === 'BadEncoding')
  );
}
