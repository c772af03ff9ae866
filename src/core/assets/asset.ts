import { Value } from '#/toolkit/value';
import { CoinType } from '../coins/coin_type';

interface AssetIdentity {
  /**
   * The name of the asset everywhere: "solana:native", "ethereum:0xdac1…", "tron:TR7N…", "solana:EPjF…" or, for
   * an asset of the Zano chain, 64 hexadecimal digits.
   */
  readonly id: string;
  readonly ticker: string;
  readonly name: string;
  readonly decimals: number;
}

interface AssetOrigin {
  /** The name of the `CoinType` that the asset lives on. */
  readonly chain: string | null;
  /** "mainnet" for contract tokens. */
  readonly network: string | null;
  /** The token's contract or mint as the chain writes it. */
  readonly contract: string | null;
  /** Incoming transfers below it count as dust. */
  readonly dustAtomic: bigint;
}

/** Contracts say it in one byte. Whoever takes more for an amount writes that many digits. */
export function areDecimals(value: number): boolean {
  return value >= 0 && value <= 255;
}

/** A coin or token. */
export class Asset extends Value<AssetIdentity & AssetOrigin> {
  constructor({
    chain = null,
    network = null,
    contract = null,
    dustAtomic = 0n,
    ...identity
  }: AssetIdentity & Partial<AssetOrigin>) {
    super({ ...identity, chain, network, contract, dustAtomic });
  }

  get chainCoin(): CoinType | null {
    return CoinType.byName(this.chain);
  }

  override toString(): string {
    return `Asset(${this.ticker}, ${this.id})`;
  }

  /** The stored form; `assetFromJson` reads it. The dust threshold is not stored. */
  toJSON() {
    const { id, ticker, name, decimals, chain, network, contract } = this;
    return {
      id,
      ticker,
      name,
      decimals,
      ...(chain !== null && { chain }),
      ...(network !== null && { network }),
      ...(contract !== null && { contract }),
    };
  }
}
