import { readFile, stat } from 'node:fs/promises';
import { dirname } from 'node:path';
import { equals } from '#/toolkit/equality';
import { replaceFile } from '../storage/atomic_file';

interface Remembered {
  /** The backup's folder as it was then. */
  readonly folder: string;
  /** Where it lay when this computer first saw it. The app knows the account by that, wherever the folder is moved. */
  readonly first?: string;
  /** Where on the way to it its own drive began; null for a folder on the computer's disk. */
  readonly drive: string | null;
  /** Of the keys that this computer has opened there. */
  readonly salts: readonly string[];
}

const nothing: Remembered = { folder: '', drive: null, salts: [] };

/**
 * What this computer knows of the folder from when a backup was there. Without it a place whose drive was pulled out looks
 * like a folder in which nothing was ever kept.
 */
export class FolderMemory {
  readonly #file: string;
  readonly #folder: string;

  /** `file` is where it is kept, on this computer. */
  constructor(file: string, folder: string) {
    this.#file = file;
    this.#folder = folder;
  }

  /** Whether the drive is gone on which the folder lay. Systems may leave an empty folder in its place. */
  async isDriveGone(): Promise<boolean> {
    const { drive } = await this.#read();
    return drive !== null && !(await isDrive(drive));
  }

  async opened(): Promise<readonly string[]> {
    return (await this.#read()).salts;
  }

  /** Where the folder with these keys lay at first: it may have been moved since. */
  async firstPlace(salts: ReadonlySet<string>): Promise<string> {
    const known = await this.#readAny();
    const isSame = known.folder === this.#folder || known.salts.some((salt) => salts.has(salt));
    return isSame ? (known.first ?? known.folder) : this.#folder;
  }

  /** To be called while the backup is there. */
  async note(salts: readonly string[]): Promise<void> {
    const before = await this.#read();
    const now: Remembered = {
      folder: this.#folder,
      first: await this.firstPlace(new Set(salts)),
      drive: await driveOf(this.#folder),
      salts: [...new Set([...before.salts, ...salts])].sort(),
    };
    if (!equals(now, before)) {
      await replaceFile(this.#file, Buffer.from(JSON.stringify(now)), `${this.#file}.new`);
    }
  }

  async #read(): Promise<Remembered> {
    const remembered = await this.#readAny();
    return remembered.folder === this.#folder ? remembered : nothing;
  }

  /** Also of the folder that was in use before. */
  async #readAny(): Promise<Remembered> {
    try {
      return JSON.parse(await readFile(this.#file, 'utf8'));
    } catch (error) {
      if (error instanceof SyntaxError || (error as NodeJS.ErrnoException).code === 'ENOENT') {
        return nothing;
      }
      throw error;
    }
  }
}

async function driveOf(folder: string): Promise<string | null> {
  for (let path = folder; path !== dirname(path); path = dirname(path)) {
    if (await isDrive(path)) {
      return path;
    }
  }
  return null;
}

/** The numbers of drives change with each start, so only the border between two of them says something. */
async function isDrive(path: string): Promise<boolean> {
  const [here, above] = await Promise.all([stat(path), stat(dirname(path))]);
  return here.dev !== above.dev;
}
