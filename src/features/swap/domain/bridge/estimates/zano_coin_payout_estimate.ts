/*
 * Joins two readings of the same answer, the sale of ZANO and the payout of a coin, into one
 * estimate in ZANO. The sale checks the ZANO amount itself, while the payout's limits are in tdUSD
 * and are checked against the sale's `tdusdCredit`. That credit is fixed when the answer is read,
 * so every `amountIn` passed here must be the amount that the answer was given for.
 */
import type { JsonObject } from '#/core/utils/json_object';
import type { BridgeCoin } from '../bridge_coin';
import { coinText } from '../fixed_text';
import { CoinPayoutEstimate, nothingToPayOut } from './coin_payout_estimate';
import type { CoinSwapEstimate } from './coin_swap_estimate';
import { ZanoSaleEstimate } from './zano_sale_estimate';

/** ZANO that is paid out as a coin: the limits of the sale and of the payout count. */
export class ZanoCoinPayoutEstimate implements CoinSwapEstimate {
  static fromEstimate(coin: BridgeCoin, answer: JsonObject): ZanoCoinPayoutEstimate | null {
    const sale = ZanoSaleEstimate.fromEstimate(answer);
    const payout = CoinPayoutEstimate.fromEstimate(coin, answer);
    return sale && payout ? new ZanoCoinPayoutEstimate(coin, sale, payout) : null;
  }

  readonly #coin: BridgeCoin;
  readonly #sale: ZanoSaleEstimate;
  readonly #payout: CoinPayoutEstimate;

  private constructor(coin: BridgeCoin, sale: ZanoSaleEstimate, payout: CoinPayoutEstimate) {
    this.#coin = coin;
    this.#sale = sale;
    this.#payout = payout;
  }

  get estimatedOutput(): number {
    return this.#sale.estimatedOutput;
  }

  blocks(amountIn: number): boolean {
    return this.#sale.blocks(amountIn) || this.#payout.blocks(this.#sale.tdusdCredit);
  }

  blockedMessage(amountIn: number): string {
    const { symbol } = this.#coin;
    // The sale's reason goes first; the texts below presume that only the payout refuses.
    if (this.#sale.blocks(amountIn)) {
      return this.#sale.blockedMessage(amountIn);
    }
    if (!this.#payout.isTooMuch(this.#sale.tdusdCredit)) {
      // Rounded up, so that sending the amount shown is not below the minimum again.
      const least = coinText(this.#inZano(this.#payout.minTdusd, amountIn) ?? 0, 2, 'up');
      return `Send at least ${least} ZANO to receive ${symbol}.`;
    }
    const dollars = this.#payout.maxAmountTdusd ?? 0;
    const most = this.#inZano(dollars, amountIn) ?? 0;
    // Less than 0.01 ZANO would be shown as 0 after rounding down, so it counts as nothing.
    return dollars < 1 || most < 0.01
      ? nothingToPayOut(this.#coin)
      : `The bridge can pay out up to ${coinText(most, 2, 'down')} ZANO of ${symbol} right now. Try a smaller amount.`;
  }

  minAmountIn(amountIn: number): number {
    return Math.max(this.#sale.minAmountIn(amountIn), this.#inZano(this.#payout.minTdusd, amountIn) ?? 0);
  }

  maxAmountIn(amountIn: number): number | null {
    const { maxSellZano } = this.#sale;
    const limits = [maxSellZano, this.#inZano(this.#payout.maxAmountTdusd, amountIn)];
    // Only unknown limits are dropped. A limit of 0 stays and makes the maximum 0.
    const known = limits.filter((limit) => limit !== null);
    // `Math.min` of nothing is Infinity, hence the check for an empty list.
    return known.length > 0 ? Math.min(...known) : null;
  }

  /**
   * Converts at the rate of this estimate: if 10 ZANO are credited as 50 tdUSD, a limit of 200
   * tdUSD is 40 ZANO.
   */
  #inZano(dollars: number | null, amountIn: number): number | null {
    return dollars === null ? null : (dollars * amountIn) / this.#sale.tdusdCredit;
  }
}
