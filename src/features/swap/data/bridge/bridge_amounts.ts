import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { amountText, swapAmountToAtomic } from '../../domain/amounts/swap_amount';

/** Places in which amounts of the bridge are compared, and more than an asset has. */
const finestPlaces = 18;

/** An amount as the bridge's JSON has it. Null: it is none. */
export function decimalText(value: unknown): string | null {
  return typeof value === 'number' && !Number.isFinite(value) ? null : amountText(value, finestPlaces);
}

export function isPlainDecimal(text: string | null): text is string {
  return text !== null && /^\d+(?:\.\d+)?$/.test(text);
}

/** Whether the bridge's number is the one that it was asked for. */
export function sameDecimalAmount(answered: unknown, asked: string): boolean {
  const text = decimalText(answered);
  return (
    isPlainDecimal(text) &&
    isPlainDecimal(asked) &&
    swapAmountToAtomic(text, finestPlaces, 'answered') === swapAmountToAtomic(asked, finestPlaces, 'asked')
  );
}

/** Rounded up, because less would not be enough. */
export function atomicCeil(text: string, decimals: number, field: string): bigint {
  const unit = 10n ** BigInt(finestPlaces);
  return (swapAmountToAtomic(text, decimals + finestPlaces, field) + unit - 1n) / unit;
}

/** With so many places at most. Further digits are cut off. */
export function exactAmountText(amount: bigint, decimals: number, places: number): string {
  return decimals > places
    ? atomicToDecimal(amount / 10n ** BigInt(decimals - places), places)
    : atomicToDecimal(amount, decimals);
}

/** In whole units, for questions that needn't be exact. */
export function wholeUnits(amount: bigint, decimals: number): number {
  return Number(atomicToDecimal(amount, decimals));
}
