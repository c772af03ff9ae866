import Big from 'big.js';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { Value } from '#/toolkit/value';

/** No amount of money has more, and a stranger's number of a million digits would hold up the screen. */
const mostDigits = 60;

/** An exact number, written the one way that there is for it: "0.0000001", never "1e-7" or "0.10". */
export class Decimal extends Value<{ readonly text: string }> {
  /** Null for all that isn't a plain number, such as "0x10", "Infinity" or nothing. */
  static read(text: string): Decimal | null {
    const digits = text.trim();
    if (digits.length > mostDigits) {
      return null;
    }
    try {
      const number = new Big(digits);
      return Math.abs(number.e) > mostDigits ? null : decimalOf(number);
    } catch {
      return null; // The way in which the reader says that it is none.
    }
  }

  static ofAtomic(amount: bigint, decimals: number): Decimal {
    return new Decimal({ text: atomicToDecimal(amount, decimals) });
  }

  get isPositive(): boolean {
    return new Big(this.text).gt(0);
  }

  /** How many digits it has after the point. */
  get places(): number {
    return this.text.split('.')[1]?.length ?? 0;
  }

  isBelow(other: Decimal): boolean {
    return new Big(this.text).lt(other.text);
  }

  /** Cut off after so many digits behind the point. */
  roundedDown(places: number): Decimal {
    return decimalOf(new Big(this.text).round(places, Big.roundDown));
  }

  /** The next one with no more digits behind the point. */
  roundedUp(places: number): Decimal {
    return decimalOf(new Big(this.text).round(places, Big.roundUp));
  }

  /** In units that are so many digits smaller. Null when that leaves a fraction, or it is below zero. */
  toAtomic(decimals: number): bigint | null {
    return this.places > decimals ? null : decimalToAtomic(this.text, decimals);
  }

  override toString(): string {
    return this.text;
  }
}

function decimalOf(number: Big): Decimal {
  return new Decimal({ text: number.eq(0) ? '0' : number.toFixed() });
}
