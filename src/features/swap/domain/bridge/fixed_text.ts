import { trimmedDecimal } from '#/core/money/trimmed_decimal';

type Rounding = 'up' | 'down';

/** Forgives what floating point adds or takes away. */
const slack = 0.000001;

/** With so many places and never with an exponent, which `toFixed` writes from 10^21 on. */
export function fixedText(value: number, places: number): string {
  return Math.abs(value) < 1e21 ? value.toFixed(places) : `${BigInt(value)}`;
}

/** Rounded to the whole units of so many places: a minimum up, a maximum down. */
export function boundedUnits(value: number, places: number, rounding: Rounding): number {
  const scaled = value * 10 ** places;
  return rounding === 'up' ? Math.ceil(scaled - slack) : Math.floor(scaled + slack);
}

/** "25" or "12.50" */
export function dollarText(value: number): string {
  return fixedText(value, Number.isInteger(value) ? 0 : 2);
}

/** "12" or "1.50" */
export function zanoText(value: number): string {
  return fixedText(value, 2).replace(/\.00$/, '');
}

/** Without zeros at the end. */
export function coinText(value: number, places: number, rounding: Rounding): string {
  return trimmedDecimal(places, boundedUnits(value, places, rounding) / 10 ** places);
}
