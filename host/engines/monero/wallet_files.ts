import { access, readFile, rm } from 'node:fs/promises';
import { basename } from 'node:path';
import { replaceFile } from '../../storage/atomic_file';

/** A wallet's files as the library reads and writes them. Both are encrypted with the wallet's password. */
export interface WalletData {
  readonly keys: Uint8Array;
  /** What was scanned. Null: there is none, and everything is scanned anew. */
  readonly cache: Uint8Array | null;
}

/**
 * The cache lies at the wallet's path and the keys at `.keys` beside it. Each is replaced in one step. What a crash
 * leaves of a new one goes with the wallet when that is deleted.
 */
export class WalletFiles {
  readonly #path: string;
  readonly #keysPath: string;
  /** For errors, which name no folders. */
  readonly name: string;

  constructor(path: string) {
    this.#path = path;
    this.#keysPath = `${path}.keys`;
    this.name = basename(path);
  }

  async read(): Promise<WalletData> {
    const keys = await readIfThere(this.#keysPath);
    if (!keys) {
      throw new Error(`file not found: "${this.name}.keys"`);
    }
    return { keys, cache: await readIfThere(this.#path) };
  }

  /** Never writes over a wallet. */
  async create(data: WalletData): Promise<void> {
    if ((await exists(this.#keysPath)) || (await exists(this.#path))) {
      throw new Error(`there is a wallet at "${this.name}" already`);
    }
    try {
      await this.#write(data);
    } catch (error) {
      await rm(this.#keysPath, { force: true });
      throw error;
    }
  }

  /** What is left out stays as it is. A wallet that was deleted meanwhile does not come back. */
  async save(data: Partial<WalletData>): Promise<void> {
    if (!(await exists(this.#keysPath))) {
      throw new Error(`file not found: "${this.name}.keys"`);
    }
    await this.#write(data);
  }

  async #write({ keys, cache }: Partial<WalletData>): Promise<void> {
    if (keys) {
      await replaceFile(this.#keysPath, keys, `${this.#path}.tmp`);
    }
    if (cache) {
      await replaceFile(this.#path, cache, `${this.#path}.new`);
    }
  }
}

async function readIfThere(path: string): Promise<Uint8Array | null> {
  try {
    return await readFile(path);
  } catch (error) {
    if (isAbsence(error)) {
      return null;
    }
    throw new Error(`could not open "${basename(path)}": ${(error as NodeJS.ErrnoException).code}`);
  }
}

async function exists(path: string): Promise<boolean> {
  try {
    await access(path);
    return true;
  } catch (error) {
    if (isAbsence(error)) {
      return false;
    }
    throw error;
  }
}

function isAbsence(error: unknown): boolean {
  return (error as NodeJS.ErrnoException).code === 'ENOENT';
}
