import { access, mkdir } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { replaceFile } from '../../storage/atomic_file';

const downloadMs = 1_500;

/** The two files by which the Sapling pool is proven, or a mark that stands for them. */
export class SaplingFiles {
  readonly #pathOf: (name: string) => string;

  /** `pathOf` gives the place of a file in the folder that they share. */
  constructor(pathOf: (name: string) => string) {
    this.#pathOf = pathOf;
  }

  async areThere(): Promise<boolean> {
    const [mark, spend, output] = await Promise.all(
      ['practice_mark', 'sapling-spend.params', 'sapling-output.params'].map((name) =>
        isThere(this.#pathOf(name)),
      ),
    );
    return mark || (spend && output) || false;
  }

  /** Leaves only the mark: a real engine must never take an empty file for a genuine one. */
  async download(): Promise<void> {
    await wait(downloadMs);
    const path = this.#pathOf('practice_mark');
    await mkdir(this.#pathOf('.'), { recursive: true });
    await replaceFile(path, new Uint8Array(), `${path}.tmp`);
  }
}

async function isThere(path: string): Promise<boolean> {
  try {
    await access(path);
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
      return false;
    }
    throw error;
  }
}
