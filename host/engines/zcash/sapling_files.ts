import { access, mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { replaceFile } from '../../storage/atomic_file';

const downloadMs = 1_500;
const mark = 'practice_mark';

/** The two files by which the Sapling pool is proven, or a mark that stands for them. */
export class SaplingFiles {
  readonly #folder: string;

  constructor(folder: string) {
    this.#folder = folder;
  }

  async areThere(): Promise<boolean> {
    return (
      (await this.#has(mark)) ||
      ((await this.#has('sapling-spend.params')) && (await this.#has('sapling-output.params')))
    );
  }

  /** Leaves only the mark: a real engine must never take an empty file for a genuine one. */
  async download(): Promise<void> {
    await wait(downloadMs);
    await mkdir(this.#folder, { recursive: true });
    const path = join(this.#folder, mark);
    await replaceFile(path, new Uint8Array(), `${path}.tmp`);
  }

  async #has(name: string): Promise<boolean> {
    try {
      await access(join(this.#folder, name));
      return true;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
        return false;
      }
      throw error;
    }
  }
}
