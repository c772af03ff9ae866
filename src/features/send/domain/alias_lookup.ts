import { AliasResolution, type AliasService } from '#/core/aliases/alias_service';
import { AppLogger } from '#/core/utils/logger';
import { delay } from '#/toolkit/timers';
import { AliasLruCache } from './alias_lru_cache';

/** After the last keystroke. */
const pauseMs = 350;

/** Finds the address of the alias that is being typed. Only the last one that was asked for gets an answer. */
export class AliasLookup {
  readonly #service: Pick<AliasService, 'resolveAlias'>;
  readonly #known = new AliasLruCache();
  #latest = 0;

  constructor(service: Pick<AliasService, 'resolveAlias'>) {
    this.#service = service;
  }

  /** Null: it has to be looked up. */
  knownAddress(alias: string): string | null {
    return this.#known.get(alias);
  }

  abandon(): void {
    this.#latest += 1;
  }

  /** Null when another recipient was entered meanwhile. */
  async find(alias: string): Promise<AliasResolution | null> {
    this.abandon();
    const lookup = this.#latest;
    await delay(pauseMs);
    if (lookup !== this.#latest) {
      return null;
    }
    const resolution = await this.#resolve(alias);
    if (lookup !== this.#latest) {
      return null;
    }
    if (resolution.found) {
      this.#known.put(alias, resolution.address);
    }
    return resolution;
  }

  async #resolve(alias: string): Promise<AliasResolution> {
    try {
      return await this.#service.resolveAlias(alias);
    } catch (error) {
      AppLogger.w(`Send: the alias could not be looked up: ${error}`);
      return AliasResolution.unreachable;
    }
  }
}
