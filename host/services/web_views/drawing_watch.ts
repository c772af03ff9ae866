import { setTimeout as wait } from 'node:timers/promises';

/** Which process draws now, and how many seconds it has computed. */
export interface DrawingProcess {
  readonly id: number;
  readonly cpuTime: number;
}

interface DrawingWatchParts {
  readonly find: () => Promise<DrawingProcess>;
  readonly restart: () => Promise<unknown>;
}

/** Those of one page. */
interface PicturesInSight {
  readonly areSeen: boolean;
  /** On the clock of `performance`. */
  readonly lastCame: number;
  /** Has the browser draw a page that stands still. */
  expectNext(): void;
}

const lookMs = 1_000;
/** Of the time between two looks. Others may need the computer as well. */
const busyShare = 0.2;
const firstLimitMs = 4_000;

/**
 * One process draws all pages, and a page can keep it busy for as long as it likes, also out of sight. A browser with a
 * window ends that process then; without one nobody else does. The next one starts by itself, and goes on with all but the
 * drawing that never ended.
 */
export class DrawingWatch {
  readonly #parts: DrawingWatchParts;
  #seen: PicturesInSight | null = null;
  #isLooking = false;
  /** What a slow computer can't draw in that time gets more of it. */
  #limitMs = firstLimitMs;

  constructor(parts: DrawingWatchParts) {
    this.#parts = parts;
  }

  /** As long as people see them. */
  follow(pictures: PicturesInSight): void {
    this.#seen = pictures;
    this.#look().catch(() => {}); // The browser has ended.
  }

  async #look(): Promise<void> {
    if (this.#isLooking) {
      return;
    }
    this.#isLooking = true;
    try {
      await this.#watch();
    } finally {
      this.#isLooking = false;
    }
  }

  async #watch(): Promise<void> {
    let [process, at] = [await this.#parts.find(), performance.now()];
    let stuckSince: number | null = null;
    while (this.#seen?.areSeen) {
      await wait(lookMs, null, { ref: false });
      const [before, lookedAt] = [process, at];
      process = await this.#parts.find();
      at = performance.now();
      const seconds = process.id === before.id ? process.cpuTime - before.cpuTime : 0;
      const isBusy = seconds * 1000 > (at - lookedAt) * busyShare;
      if (!isBusy || this.#seen.lastCame > lookedAt) {
        stuckSince = null;
      } else if (stuckSince === null) {
        stuckSince = at;
        this.#seen.expectNext();
      } else if (at - stuckSince > this.#limitMs) {
        stuckSince = null;
        this.#limitMs *= 2;
        await this.#parts.restart();
      }
    }
  }
}
