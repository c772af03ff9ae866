import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import type { SwapPrices, TradedPair } from '../swap_prices';

const feeBps = 20;
/** What the app that sent the user gets of a swap. */
const shareBps = 40n;
const basisPoints = 10_000n;
/** What a payout on Tron costs, in dollars. */
const tronFee = 3;
/** The bridge counts payouts in tokens in units of so many places. */
const payoutPlaces = 6;

/** In tdUSD, but for the most ZANO that can be sold. */
const usualLimits = {
  leastCoin: 20,
  mostCoin: 20_000,
  mostZanoSale: 2_000,
  mostZanoPayout: 5_000,
  leastExact: 1,
  mostExact: 20_000,
};

/** What the bridge pays out and keeps. A test changes the limits as it likes. */
export class BridgePrices {
  readonly limits = { ...usualLimits };
  readonly #prices: SwapPrices;

  constructor(prices: SwapPrices) {
    this.#prices = prices;
  }

  /** In atomic units. Coins that come in cost no share. */
  output(amount: bigint, pair: TradedPair, hasShare: boolean): bigint {
    const gross = this.#prices.output(amount, { ...pair, feeBps }) - this.#flatFee(pair.to);
    const net = hasShare ? (gross * (basisPoints - shareBps)) / basisPoints : gross;
    const step = stepOf(pair.to);
    return net > 0n ? net - (net % step) : 0n;
  }

  /** The least that brings an output. */
  input(output: bigint, pair: TradedPair): bigint {
    const gross = (output * basisPoints + basisPoints - shareBps - 1n) / (basisPoints - shareBps);
    return this.#prices.input(gross + this.#flatFee(pair.to), { ...pair, feeBps });
  }

  /** In USDC, with 6 decimals. */
  inUsdc(amount: bigint, asset: SwapAsset): bigint {
    return BigInt(Math.trunc(this.#prices.toDollars(amount, asset) * 1e6));
  }

  dollarsFor(ticker: string): number {
    return this.#prices.dollars.get(ticker) ?? 1;
  }

  rates() {
    return {
      buy: '1',
      swapFee: `${feeBps / 10_000}`,
      zanoPrice: this.dollarsFor('ZANO'),
      zanoSwapFee: feeBps / 10_000,
      ...Object.fromEntries(
        BridgeCoin.values.flatMap(({ path, symbol }) => [
          [`${path}BestAsk`, this.dollarsFor(symbol)],
          [`${path}WithdrawFee`, feeBps / 10_000],
          [`${path}WithdrawNetworkFee`, 0],
        ]),
      ),
    };
  }

  /** What an amount brings, with all limits that can stand against it. */
  estimate(amount: bigint, pair: TradedPair, hasShare: boolean) {
    const { from, to } = pair;
    const { leastCoin, mostCoin, mostZanoPayout, mostZanoSale } = this.limits;
    const figures = {
      estimatedOutput: textOf(this.output(amount, pair, hasShare), to),
      rateApplied: `${1 - feeBps / 10_000}`,
      zanoPrice: this.dollarsFor('ZANO'),
      zanoSwapFee: feeBps / 10_000,
    };
    const deposited = BridgeCoin.forKey(from.key);
    const paidOut = BridgeCoin.forKey(to.key);
    return {
      ...figures,
      ...(from.ticker === 'ZANO' && {
        tdusdCredit: this.#prices.toDollars(amount, from) * (1 - feeBps / 10_000),
        maxZanoSellZano: mostZanoSale,
      }),
      ...(to.key === 'ZANO:ZANO' && {
        maxZanoPayoutTdusd: mostZanoPayout,
        maxZanoSwapTdusd: mostZanoPayout,
      }),
      ...(to.network === 'TRX' && { bridgeFee: `${tronFee}` }),
      ...(deposited && {
        [`min${deposited.fieldStem}DepositTdusd`]: leastCoin,
        [`max${deposited.fieldStem}DepositTdusd`]: mostCoin,
        [`max${deposited.fieldStem}Deposit${deposited.fieldStem}`]:
          mostCoin / this.dollarsFor(deposited.symbol),
      }),
      ...(paidOut && {
        [`min${paidOut.fieldStem}WithdrawalTdusd`]: leastCoin,
        [`max${paidOut.fieldStem}WithdrawalTdusd`]: mostCoin,
      }),
    };
  }

  #flatFee(to: SwapAsset): bigint {
    return to.network === 'TRX' ? this.#prices.fromDollars(tronFee, to) : 0n;
  }
}

export function textOf(amount: bigint, { decimals }: SwapAsset): string {
  return atomicToDecimal(amount, decimals);
}

/** Of a JSON number or a decimal text. 0 when it is neither. */
export function amountOf(value: unknown, { decimals }: SwapAsset): bigint {
  const text = typeof value === 'number' && /e/.test(`${value}`) ? value.toFixed(18) : `${value}`;
  return decimalToAtomic(text, decimals) ?? 0n;
}

function stepOf({ decimals, network }: SwapAsset): bigint {
  const isToken = network === 'ETH' || network === 'TRX';
  return isToken ? 10n ** BigInt(Math.max(decimals - payoutPlaces, 0)) : 1n;
}
