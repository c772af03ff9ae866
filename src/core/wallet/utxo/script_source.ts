import type { AddressScript, KeyChain } from './address_script';

/** Gives `count` addresses of a row, from the index `start` on. */
export type DeriveScripts = (
  chain: KeyChain,
  start: number,
  count: number,
) => Promise<readonly AddressScript[]>;

/** Derives the addresses of an account in large steps: a long history asks for them in many small ones. */
export class ScriptSource {
  readonly #derive: DeriveScripts;
  readonly #own = new WeakSet<AddressScript>();
  /** Derived, but not asked for yet. */
  readonly #ahead: Record<KeyChain, readonly AddressScript[]> = { receive: [], change: [] };

  constructor(derive: DeriveScripts) {
    this.#derive = derive;
  }

  /** Whether it comes from the keys themselves, not from a file. */
  isOwn(script: AddressScript): boolean {
    return this.#own.has(script);
  }

  async take(chain: KeyChain, start: number, count: number): Promise<readonly AddressScript[]> {
    let ready: readonly AddressScript[] = this.#ahead[chain].filter(({ index }) => index >= start);
    if (ready[0]?.index !== start || ready.length < count) {
      ready = await this.#deriveOwn(chain, start, Math.max(count, start));
    }
    this.#ahead[chain] = ready.slice(count);
    return ready.slice(0, count);
  }

  /** The same address, but from the keys. */
  async again({ chain, index }: AddressScript): Promise<AddressScript> {
    const [script] = await this.#deriveOwn(chain, index, 1);
    if (!script) {
      throw new Error('an address was not derived');
    }
    return script;
  }

  async #deriveOwn(chain: KeyChain, start: number, count: number): Promise<readonly AddressScript[]> {
    const scripts = await this.#derive(chain, start, count);
    for (const script of scripts) {
      this.#own.add(script);
    }
    return scripts;
  }
}
