/** An address inside the app, such as "/wallets?coin=monero". */
export class RouteLocation {
  /** Without the query and without a trailing slash; still percent-encoded. */
  readonly path: string;
  /** Decoded; of a key that stands twice, the last value. */
  readonly query: ReadonlyMap<string, string>;
  readonly #text: string;

  constructor(text: string) {
    const [path = ''] = text.split('?', 1);
    this.path = path.replace(/\/+$/, '') || '/';
    this.query = new Map(new URLSearchParams(text.slice(path.length)));
    this.#text = text;
  }

  toString(): string {
    return this.#text;
  }
}
