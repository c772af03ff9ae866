import type { Asset } from '#/core/assets/asset';

/** The assets that the swap server trades. */
export class SwapPairGraph {
  readonly #byTicker: ReadonlyMap<string, Asset>;

  /** Of two with the same ticker the later one counts. */
  constructor(assets: readonly Asset[]) {
    this.#byTicker = new Map(assets.map((asset) => [asset.ticker.toUpperCase(), asset]));
  }

  assetByTicker(ticker: string): Asset | null {
    return this.#byTicker.get(ticker.toUpperCase()) ?? null;
  }
}
