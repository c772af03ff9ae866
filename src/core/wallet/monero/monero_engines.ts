import type { Engines } from '#/platform/engines/engines';
import { token } from '#/toolkit/locator';
import { EngineBusyException } from '../../error/exceptions';
import { MoneroApi } from './monero_api';

/**
 * Gives each Monero wallet an engine of its own, so that one that hangs can be ended without harm to another. There is
 * one instance for the whole app: it knows the files that an earlier wallet still writes.
 */
export class MoneroEngines {
  readonly #engines: Engines;
  readonly #releases = new Map<string, Promise<void>>();

  constructor(engines: Engines) {
    this.#engines = engines;
  }

  async start(): Promise<MoneroApi> {
    return new MoneroApi(await this.#engines.start('monero'));
  }

  /** Throws while an earlier wallet of this path is still closing. Callers try again. */
  requireReleased(path: string): void {
    if (this.#releases.has(path)) {
      throw new EngineBusyException('The wallet engine is still busy with the previous wallet');
    }
  }

  /** Nobody opens the path before `ending` has resolved. */
  async release(path: string, ending: Promise<void>): Promise<void> {
    this.#releases.set(path, ending);
    await ending;
    this.#releases.delete(path);
  }
}

export const moneroEnginesToken = token<MoneroEngines>('MoneroEngines');
