import { CoinType } from '#/core/coins/coin_type';
import { SendMessages } from '#/l10n/send_messages';

/** With as many digits as tell one rate from another: "12 sat/vB", "2.3 sat/vB". */
export function feeRateText(coin: CoinType, rate: number): string {
  const text = digitsOf(rate);
  return coin === CoinType.ethereum
    ? SendMessages.sendFeeRateGwei(text)
    : SendMessages.sendFeeRateSatPerVb(text);
}

function digitsOf(rate: number): string {
  if (rate >= 10 || Number.isInteger(rate)) {
    return `${Math.round(rate)}`;
  }
  return rate < 1 ? rate.toFixed(2).replace(/0$/, '') : rate.toFixed(1);
}
