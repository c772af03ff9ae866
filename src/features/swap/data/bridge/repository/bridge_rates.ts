import type { JsonObject } from '#/core/utils/json_object';
import { swapAmountToAtomic, swapAmountToAtomicOrNull } from '../../../domain/amounts/swap_amount';
import type { BridgeCoin } from '../../../domain/bridge/bridge_coin';
import { figure } from '../../../domain/bridge/figure';
import { UnreadableAnswerException } from '../../../domain/unreadable_answer_exception';

const places = 12;
const one = 10n ** BigInt(places);

/** What the bridge takes for stablecoins, ZANO and coins now. */
export class BridgeRates {
  /** What a stablecoin costs in tdUSD. */
  readonly #buy: bigint;
  readonly #swapFee: bigint;
  readonly #answer: JsonObject;

  constructor(answer: JsonObject) {
    const fee = swapAmountToAtomicOrNull(answer.swapFee, places, 'swapFee') ?? 0n;
    this.#buy = swapAmountToAtomic(answer.buy, places, 'buy');
    this.#swapFee = fee > 0n ? fee : 0n;
    this.#answer = answer;
    if (this.#buy <= 0n) {
      throw new UnreadableAnswerException('TindralDollar bridge sent a non-positive "buy"');
    }
  }

  /** The stablecoins that an amount of tdUSD brings. */
  receiveAmount(amount: bigint, fromDecimals: number, toDecimals: number): bigint {
    const bought = amount * (one - this.#swapFee) * 10n ** BigInt(toDecimals);
    const received = bought / (this.#buy * 10n ** BigInt(fromDecimals));
    return received > 0n ? received : 0n;
  }

  /** The tdUSD that ZANO is sold for. Null: unknown, as below. */
  zanoSaleCredit(zano: number): number | null {
    const credit = zano * this.#figure('zanoPrice') * (1 - this.#figure('zanoSwapFee'));
    return credit > 0 ? credit : null;
  }

  /** The coins that are paid out for so much tdUSD. */
  expectedCoinPayout({ path }: BridgeCoin, credit: number): number | null {
    const price = this.#figure(`${path}BestAsk`);
    const bought = (credit * (1 - this.#figure(`${path}WithdrawFee`))) / price;
    const payout = bought - this.#figure(`${path}WithdrawNetworkFee`);
    return price > 0 && payout > 0 ? payout : null;
  }

  #figure(name: string): number {
    return figure(this.#answer[name]) ?? 0;
  }
}
