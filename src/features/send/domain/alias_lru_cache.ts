const capacity = 200;

/** The addresses of the aliases that were used last. */
export class AliasLruCache {
  /** The one that was used longest ago comes first. */
  readonly #addresses = new Map<string, string>();

  get(alias: string): string | null {
    const address = this.#addresses.get(alias);
    if (address === undefined) {
      return null;
    }
    this.put(alias, address);
    return address;
  }

  put(alias: string, address: string): void {
    this.#addresses.delete(alias);
    this.#addresses.set(alias, address);
    const [oldest] = this.#addresses.keys();
    if (oldest !== undefined && this.#addresses.size > capacity) {
      this.#addresses.delete(oldest);
    }
  }
}
