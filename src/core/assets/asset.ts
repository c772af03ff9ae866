import { dollarTokenAssetId } from '#/config/deployment';
import { Value } from '#/toolkit/value';
import { CoinType } from '../coins/coin_type';
import { logoAssetOf, logoUrlOf } from './asset_logo';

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

const stablecoinTickers = ['USDT', 'USDTX', 'USDC', 'USDCX', 'DAI', 'DAIX'];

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

  get isUsdStablecoin(): boolean {
    return this.id === dollarTokenAssetId || stablecoinTickers.includes(this.ticker.toUpperCase());
  }

  /** The address of a logo that the app ships. */
  get logoAsset(): string | null {
    return logoAssetOf(this);
  }

  /** The address of a token's logo on the network. */
  get logoUrl(): string | null {
    return logoUrlOf(this);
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
