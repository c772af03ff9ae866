import { AmountFormatter, type Unit } from './amount_formatter';

// Floating point adds or loses the last digits, and then all that a wallet has reads as a little more than that. So a
// price (dollars for a whole unit) counts as the decimal number that it is written as.

/** More than anybody types. */
const usdDecimals = 16;

/** Digits that the asset doesn't have are cut off. Throws a `FormatException` for what is no number. */
export function usdToAtomic(usd: string, price: number, { decimals }: Unit): bigint {
  const { digits, exponent } = decimalOf(price);
  const dollars = AmountFormatter.parse(usd, { decimals: usdDecimals });
  const shift = decimals - usdDecimals - exponent;
  return shift < 0 ? dollars / (digits * 10n ** BigInt(-shift)) : (dollars * 10n ** BigInt(shift)) / digits;
}

/** With two decimals: "12.30". */
export function atomicToUsd(
  amount: bigint,
  price: number,
  { decimals }: Unit,
  rounding: 'down' | 'nearest',
): string {
  const { digits, exponent } = decimalOf(price);
  const shift = exponent - decimals + 2;
  const whole = 10n ** BigInt(Math.max(0, -shift));
  const value = amount * digits * 10n ** BigInt(Math.max(0, shift));
  const cents = (rounding === 'nearest' ? value + whole / 2n : value) / whole;
  return `${cents / 100n}.${`${cents % 100n}`.padStart(2, '0')}`;
}

/** To the nearest cent, which can be a little more: an amount within `maximum` stays within it. */
export function atomicToSpendableUsd(amount: bigint, maximum: bigint, price: number, unit: Unit): string {
  const nearest = atomicToUsd(amount, price, unit, 'nearest');
  const isTooMuch = amount <= maximum && usdToAtomic(nearest, price, unit) > maximum;
  return isTooMuch ? atomicToUsd(amount, price, unit, 'down') : nearest;
}

/** `digits` · 10^`exponent` */
function decimalOf(value: number): { readonly digits: bigint; readonly exponent: number } {
  const [mantissa = '', power = ''] = value.toExponential().split('e');
  const [whole = '', fraction = ''] = mantissa.split('.');
  return { digits: BigInt(whole + fraction), exponent: Number(power) - fraction.length };
}
