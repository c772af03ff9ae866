import type { PageFrame } from './page_frames';

type Change = (origin: string, setting: 'granted' | 'prompt') => Promise<unknown>;

/**
 * The browser lets whole sites use the camera, with all frames in them, until it is told otherwise. Here a site has it only
 * as long as a document of its pages does.
 */
export class CameraGrants {
  readonly #change: Change;
  readonly #users = new Map<string, Set<PageFrame>>();

  constructor(change: Change) {
    this.#change = change;
  }

  async give(origin: string, document: PageFrame): Promise<void> {
    const users = this.#users.get(origin) ?? new Set();
    this.#users.set(origin, users.add(document));
    await this.#change(origin, 'granted');
  }

  takeBack(document: PageFrame): void {
    for (const [origin, users] of this.#users) {
      if (users.delete(document) && users.size === 0) {
        this.#users.delete(origin);
        // Without its browser nobody has it.
        this.#change(origin, 'prompt').catch(() => {});
      }
    }
  }
}
