import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { Value } from '#/toolkit/value';

/** No amount of money has more, and a stranger's number of a million digits would hold up the screen. */
const mostDigits = 60;
/** Of a number that small, with so many digits. */
const mostPlaces = 2 * mostDigits;

/** An exact number, written the one way that there is for it: "0.0000001", never "1e-7" or "0.10". */
export class Decimal extends Value<{ readonly text: string }> {
  /** Null for all that isn't a plain number, such as "0x10", "Infinity" or nothing. */
  static read(text: string): Decimal | null {
    const number = text.trim();
    const match = number.length > mostDigits ? null : /^(-?)(\d*)(?:\.(\d*))?(?:e([+-]?\d+))?$/i.exec(number);
    const [, sign = '', whole = '', fraction = '', exponent = '0'] = match ?? [];
    const digits = whole + fraction;
    if (digits === '') {
      return null;
    }
    const units = BigInt(sign + digits);
    const shift = Number(exponent) - fraction.length;
    if (units === 0n) {
      return decimalOf(0n);
    }
    const first = shift + `${BigInt(digits)}`.length - 1;
    return Math.abs(first) > mostDigits ? null : decimalOf(units * 10n ** BigInt(shift + mostPlaces));
  }

  static ofAtomic(amount: bigint, decimals: number): Decimal {
    return new Decimal({ text: atomicToDecimal(amount, decimals) });
  }

  get isPositive(): boolean {
    return this.#units > 0n;
  }

  /** How many digits it has after the point. */
  get places(): number {
    return this.text.split('.')[1]?.length ?? 0;
  }

  isBelow(other: Decimal): boolean {
    return this.#units < other.#units;
  }

  /** Cut off after so many digits behind the point. */
  roundedDown(places: number): Decimal {
    return decimalOf(this.#units - (this.#units % unitAt(places)));
  }

  /** The next one with no more digits behind the point. */
  roundedUp(places: number): Decimal {
    const rest = this.#units % unitAt(places);
    return decimalOf(this.#units - rest + (rest > 0n ? unitAt(places) : 0n));
  }

  /** In units that are so many digits smaller. Null when that leaves a fraction, or it is below zero. */
  toAtomic(decimals: number): bigint | null {
    return this.places > decimals ? null : decimalToAtomic(this.text, decimals);
  }

  override toString(): string {
    return this.text;
  }

  /** Of the smallest size that there is. */
  get #units(): bigint {
    const [, sign = '', amount = ''] = /^(-?)(.*)$/.exec(this.text) ?? [];
    return BigInt(`${sign}${decimalToAtomic(amount, mostPlaces)}`);
  }
}

function decimalOf(units: bigint): Decimal {
  return Decimal.ofAtomic(units, mostPlaces);
}

function unitAt(places: number): bigint {
  return 10n ** BigInt(mostPlaces - places);
}
