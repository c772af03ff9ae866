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
  #unanswered: string | null = null;

  constructor(service: Pick<AliasService, 'resolveAlias'>) {
    this.#service = service;
  }

  /** Null: it has to be looked up. */
  knownAddress(alias: string): string | null {
    return this.#known.get(alias);
  }

  /** Nobody could be asked when it was looked up last. */
  isUnanswered(alias: string): boolean {
    return alias === this.#unanswered;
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
    this.#unanswered = resolution === AliasResolution.unreachable ? alias : null;
    if (resolution.found) {
      this.#known.put(alias, resolution.address);
    }
    return resolution;
  }

  /** An alias can have got another owner since. Where nobody can be asked, it leads where it was found to lead. */
  async findAgain(alias: string): Promise<AliasResolution> {
    const known = this.#known.get(alias);
    const resolution = await this.#resolve(alias);
    if (resolution.found) {
      this.#known.put(alias, resolution.address);
    }
    return resolution === AliasResolution.unreachable && known !== null
      ? AliasResolution.found(known)
      : resolution;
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
