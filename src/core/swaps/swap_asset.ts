import { Value } from '#/toolkit/value';

interface SwapAssetIdentity {
  /** In capitals, as `network`. */
  readonly ticker: string;
  readonly network: string;
  readonly name: string;
  /** The network as people know it: "ERC20". */
  readonly networkLabel: string;
  readonly decimals: number;
}

interface SwapAssetTraits {
  readonly displayTicker: string;
  /** The address of a logo that the app ships. */
  readonly logoAsset: string | null;
  /** Where the swap proxy says that a logo is. */
  readonly iconUrl: string | null;
  /** Its id in our wallets, when it isn't a chain's own coin. */
  readonly assetId: string | null;
  /** Our wallets hold it. */
  readonly walletAsset: boolean;
  /** False for what Zano wallets hold and only swap against other assets on Zano. */
  readonly crossChain: boolean;
  readonly category: 'stable' | null;
  /** The network under which the picker lists it. Null: `network`. */
  readonly chipNetwork: string | null;
  /** Deposits need a memo. */
  readonly memoRequired: boolean;
}

/** One side of a swap, on a network of ours or of strangers. */
export class SwapAsset extends Value<SwapAssetIdentity & SwapAssetTraits> {
  constructor(fields: SwapAssetIdentity & Partial<SwapAssetTraits>) {
    super({
      displayTicker: fields.ticker,
      logoAsset: null,
      iconUrl: null,
      assetId: null,
      walletAsset: false,
      crossChain: false,
      category: null,
      chipNetwork: null,
      memoRequired: false,
      ...fields,
    });
  }

  /** What it is called everywhere, stored swaps included: "USDT:ETH". */
  get key(): string {
    return `${this.ticker}:${this.network}`.toUpperCase();
  }

  get chipCode(): string {
    return (this.chipNetwork ?? this.network).toUpperCase();
  }

  override toString(): string {
    return `SwapAsset(${this.key})`;
  }
}
