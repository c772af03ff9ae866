import { readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';

const folders = ['Local Storage', 'Session Storage'];
/** In bytes. */
const mostTogether = 500_000_000;
const lookMs = 3_000;

/**
 * The browser limits these texts for each site alone, and one page can write in the name of any number of sites: in a minute
 * gigabytes, until the wallet has no room left on the disk.
 */
export class SiteTexts {
  readonly #folders: readonly string[];

  constructor(profile: string) {
    this.#folders = folders.map((name) => join(profile, 'Default', name));
  }

  /** While no browser has them. Nobody could tell whose is too much, so all go. */
  async clearIfTooLong(): Promise<void> {
    if (await this.#areTooLong()) {
      await Promise.all(
        this.#folders.map((folder) => rm(folder, { recursive: true, force: true, maxRetries: 5 })),
      );
    }
  }

  /** Looks again and again, until they are. */
  watch(onTooLong: () => void): void {
    const timer = setInterval(async () => {
      if (await this.#areTooLong()) {
        clearInterval(timer);
        onTooLong();
      }
    }, lookMs);
    timer.unref();
  }

  async #areTooLong(): Promise<boolean> {
    let length = 0;
    for (const folder of this.#folders) {
      const names = await readdir(folder, { recursive: true }).catch(() => []);
      for (const name of names) {
        // The browser deletes some meanwhile.
        length += (await stat(join(folder, name)).catch(() => null))?.size ?? 0;
      }
    }
    return length > mostTogether;
  }
}
