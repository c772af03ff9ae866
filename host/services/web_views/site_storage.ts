import { readdir, rm, stat, statfs } from 'node:fs/promises';
import { join } from 'node:path';

/** Where pages write. Cookies lie elsewhere. */
const folders = [
  'File System',
  'IndexedDB',
  'Local Storage',
  'Service Worker',
  'Session Storage',
  'WebStorage',
];
/** In bytes. */
const mostTogether = 3_000_000_000;
/** With less room than this on the disk, in bytes, they may keep no more than as much. The wallet has to write there, too. */
const leastLeft = 500_000_000;
/** While the disk has lost less than this, in bytes, nothing is counted: some sites keep many thousand files. */
const uncounted = 100_000_000;
const lookMs = 5_000;
/** A page can make so many files that the memory would not hold a question about each. */
const atOnce = 100;

/**
 * The browser stops each site alone, and one page can write in the name of any number of sites: in minutes as much as the disk
 * takes, until the wallet has no room left there.
 */
export class SiteStorage {
  readonly #profile: string;
  readonly #folders: readonly string[];

  constructor(profile: string) {
    this.#profile = profile;
    this.#folders = folders.map((name) => join(profile, 'Default', name));
  }

  /** While no browser has it. Nobody could tell whose is too much, so all goes. */
  async clearIfTooLarge(): Promise<void> {
    if (await this.#isTooLarge(await this.#left())) {
      await Promise.all(
        this.#folders.map((folder) => rm(folder, { recursive: true, force: true, maxRetries: 5 })),
      );
    }
  }

  /** Looks again and again, until it is. `room` is the most that the disk had since all was counted. */
  watch(onTooLarge: () => void, room = Number.POSITIVE_INFINITY): void {
    const look = async () => {
      const left = await this.#left();
      const isCounted = left === 0 || left < room - uncounted;
      if (isCounted && (await this.#isTooLarge(left))) {
        onTooLarge();
      } else {
        this.watch(onTooLarge, isCounted ? left : Math.max(left, room));
      }
    };
    setTimeout(look, lookMs).unref();
  }

  /** In bytes, what the disk still takes. */
  async #left(): Promise<number> {
    const { bavail, bsize } = await statfs(this.#profile).catch(() => ({ bavail: 0, bsize: 0 }));
    return bavail * bsize;
  }

  async #isTooLarge(left: number): Promise<boolean> {
    const sizes = await Promise.all(this.#folders.map(sizeOf));
    return sum(sizes) > (left < leastLeft ? leastLeft : mostTogether);
  }
}

/** The browser deletes some meanwhile. */
async function sizeOf(folder: string): Promise<number> {
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => []);
  let size = 0;
  for (let start = 0; start < entries.length; start += atOnce) {
    const sizes = entries.slice(start, start + atOnce).map(async (entry) => {
      const place = join(folder, entry.name);
      return entry.isDirectory() ? sizeOf(place) : ((await stat(place).catch(() => null))?.size ?? 0);
    });
    size += sum(await Promise.all(sizes));
  }
  return size;
}

const sum = (sizes: readonly number[]) => sizes.reduce((total, size) => total + size, 0);
