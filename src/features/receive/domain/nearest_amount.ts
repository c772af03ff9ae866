import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { isPositiveAmount } from './positive_amount';

/**
 * The amount rounded to the decimals of its asset; null unless it is above zero. Not by way of a `number`, which would
 * ask for 1234567.000900000101 XMR instead of 1234567.0009.
 */
export function nearestAmount(text: string, decimals: number): string | null {
  if (!isPositiveAmount(text)) {
    return null;
  }
  // The zero is for ".5".
  const tenths = decimalToAtomic(`0${text.trim()}`, decimals + 1) ?? 0n;
  return atomicToDecimal((tenths + 5n) / 10n, decimals);
}
