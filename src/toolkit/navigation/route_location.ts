/** An address inside the app, such as "/wallets?coin=monero". */
export class RouteLocation {
  private constructor(
    /** Without the query and without a trailing slash; still percent-encoded. */
    readonly path: string,
    /** Decoded; of a key that stands twice, the last value. */
    readonly query: ReadonlyMap<string, string>,
    private readonly text: string,
  ) {}

  static parse(text: string): RouteLocation {
    const mark = text.indexOf('?');
    const path = mark < 0 ? text : text.slice(0, mark);
    const query = mark < 0 ? '' : text.slice(mark + 1);
    return new RouteLocation(path.replace(/\/+$/, '') || '/', new Map(new URLSearchParams(query)), text);
  }

  toString(): string {
    return this.text;
  }
}
