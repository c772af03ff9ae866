const rememberedMs = 30_000;

/**
 * What nodes have told of their chain, by address, so that not each probe has to ask. Not for long: another node can take
 * the place of one, and a wrong one can be put right.
 */
export class RememberedChains<Chain> {
  readonly #told = new Map<string, { readonly chain: Chain; readonly at: number }>();

  get(address: string): Chain | undefined {
    const told = this.#told.get(address);
    return told && performance.now() - told.at < rememberedMs ? told.chain : undefined;
  }

  set(address: string, chain: Chain): void {
    this.#told.set(address, { chain, at: performance.now() });
  }
}
