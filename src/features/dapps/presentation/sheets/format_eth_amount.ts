import { atomicToDecimal } from '#/core/money/atomic_to_decimal';

interface AmountStyle {
  readonly symbol?: string;
  /** Cuts what stands behind, and says so: "≈ 0.001234". */
  readonly maxFraction?: number;
}

/** All digits of an amount, or as many as people need of one that is estimated anyway. */
export function formatEthAmount(
  amount: bigint,
  decimals: number,
  { maxFraction, symbol = '' }: AmountStyle = {},
): string {
  const [whole = '', fraction = ''] = atomicToDecimal(amount, decimals).split('.');
  const isCut = maxFraction !== undefined && fraction.length > maxFraction;
  const shown = isCut ? fraction.slice(0, maxFraction).replace(/0+$/, '') : fraction;
  const figure = `${whole}${shown && `.${shown}`}`;
  return `${isCut ? '≈ ' : ''}${figure}${symbol && ` ${symbol}`}`;
}

/** Fees are estimated; what leaves the wallet is exact. */
export function formatWei(wei: bigint, { approximate = false } = {}): string {
  return formatEthAmount(wei, 18, { symbol: 'ETH', maxFraction: approximate ? 6 : undefined });
}
