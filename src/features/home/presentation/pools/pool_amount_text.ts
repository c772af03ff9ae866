import type { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';

/** "1,234.5 ZEC": pools hold the chain's own coin only. */
export function poolAmountText(amount: bigint, coin: CoinType): string {
  return `${AmountFormatter.format(amount, coin, { group: true })} ${coin.ticker}`;
}
