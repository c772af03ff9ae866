import { mkdir, rm, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import type { WebFile } from '#/platform/web_views/web_views_host';

/** Copies of the files that people chose for one page, which reads them from there and from nowhere else. */
export class GivenFiles {
  readonly #folder: string;
  #count = 0;

  constructor(folder: string) {
    this.#folder = folder;
  }

  async add(files: readonly WebFile[]): Promise<string[]> {
    return Promise.all(
      files.map(async ({ name, bytes }) => {
        this.#count += 1;
        const folder = join(this.#folder, `${this.#count}`);
        await mkdir(folder, { recursive: true, mode: 0o700 });
        const path = join(folder, plainName(name));
        await writeFile(path, bytes, { mode: 0o600 });
        return path;
      }),
    );
  }

  async remove(): Promise<void> {
    await rm(this.#folder, { recursive: true, force: true });
  }
}

/** The page sees the name, so it stays what it was as far as every system takes it. */
function plainName(name: string): string {
  const plain = basename(name.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')).slice(-120);
  return /^\.*$/.test(plain) ? 'file' : plain;
}
