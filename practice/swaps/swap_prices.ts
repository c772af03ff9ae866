import type { SwapAsset } from '#/core/swaps/swap_asset';

const basisPoints = 10_000n;
/** Prices are counted in millionths of a dollar. */
const dollar = 1_000_000;
/** Services name no more, whatever the asset has. */
const mostPlaces = 8;

const usual: Readonly<Record<string, number>> = {
  ZANO: 10,
  XMR: 320,
  BTC: 100_000,
  BTCX: 100_000,
  WBTC: 100_000,
  CBBTC: 100_000,
  ETH: 4_000,
  ETHX: 4_000,
  ZEC: 60,
  TRX: 0.25,
  BCH: 500,
  BCHX: 500,
  SOL: 200,
  SOLX: 200,
  BNB: 900,
  BNBX: 900,
  TON: 3,
  TONX: 3,
  PAXG: 4_200,
  LTC: 90,
  DOGE: 0.2,
  XRP: 2.5,
  ADA: 0.7,
  DOT: 4,
  AVAX: 25,
  MATIC: 0.2,
  ATOM: 4,
  NEAR: 2.5,
  DASH: 40,
  EUR: 1.1,
  GBP: 1.25,
  CHF: 1.2,
};

/** What is given, and what is received for it. */
export interface TradedPair {
  readonly from: SwapAsset;
  readonly to: SwapAsset;
}

interface Trade extends TradedPair {
  /** What the service keeps, in basis points. */
  readonly feeBps?: number;
}

/** What assets are worth. A test moves a price by its ticker in `dollars`; what isn't there is worth a dollar. */
export class SwapPrices {
  readonly dollars = new Map(Object.entries(usual));

  /** Of one whole unit. */
  of({ ticker }: SwapAsset): number {
    return this.dollars.get(ticker.toUpperCase()) ?? 1;
  }

  /** What is paid out for an amount, rounded down. In atomic units, as all of these. */
  output(amount: bigint, { feeBps = 0, from, to }: Trade): bigint {
    const given = amount * this.#priceOf(from) * unit(to) * (basisPoints - BigInt(feeBps));
    const output = given / (this.#priceOf(to) * unit(from) * basisPoints);
    return output - (output % smallestStep(to));
  }

  /** What has to be paid for an output, rounded up. */
  input(amount: bigint, { feeBps = 0, from, to }: Trade): bigint {
    const wanted = amount * this.#priceOf(to) * unit(from) * basisPoints;
    const perUnit = this.#priceOf(from) * unit(to) * (basisPoints - BigInt(feeBps));
    const step = smallestStep(from);
    return ((wanted + perUnit * step - 1n) / (perUnit * step)) * step;
  }

  fromDollars(dollars: number, asset: SwapAsset): bigint {
    const amount = (BigInt(Math.round(dollars * dollar)) * unit(asset)) / this.#priceOf(asset);
    return amount - (amount % smallestStep(asset));
  }

  toDollars(amount: bigint, asset: SwapAsset): number {
    return (Number(amount) / 10 ** asset.decimals) * this.of(asset);
  }

  #priceOf(asset: SwapAsset): bigint {
    return BigInt(Math.max(Math.round(this.of(asset) * dollar), 1));
  }
}

const unit = ({ decimals }: SwapAsset) => 10n ** BigInt(decimals);
const smallestStep = ({ decimals }: SwapAsset) => 10n ** BigInt(Math.max(decimals - mostPlaces, 0));
