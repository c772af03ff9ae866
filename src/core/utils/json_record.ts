/*
 * Checks a parsed JSON value and hands out its fields with their types. The constructor takes only
 * an object; each reader then looks up one field by name and leaves a misfit to `mistyped`, which
 * throws. Null has two meanings: for texts, integers, numbers and flags it stands for a missing or
 * null field, while for amounts and names it stands for whatever doesn't fit.
 */
import { FormatException } from '#/toolkit/format_exception';
import { isJsonObject, type JsonObject } from './json_object';

/** Reads the fields of a stored record. One that is missing or of another type is a `FormatException`. */
export class JsonRecord {
  readonly #fields: JsonObject;

  constructor(json: unknown) {
    if (!isJsonObject(json)) {
      throw new FormatException('not a JSON object');
    }
    this.#fields = json;
  }

  text(name: string): string {
    const value = this.#fields[name];
    return typeof value === 'string' ? value : mistyped(name, 'a text');
  }

  textOrNull(name: string): string | null {
    // Missing and null are treated alike, but a value of another type still throws in `text`.
    return (this.#fields[name] ?? null) === null ? null : this.text(name);
  }

  integer(name: string): number {
    const value = this.#fields[name];
    // A `bigint`, which `parseJson` gives for integers that a number can't hold, is refused here.
    return typeof value === 'number' && Number.isInteger(value) ? value : mistyped(name, 'an integer');
  }

  integerOrNull(name: string): number | null {
    return (this.#fields[name] ?? null) === null ? null : this.integer(name);
  }

  numberOrNull(name: string): number | null {
    const value = this.#fields[name] ?? null;
    return value === null || typeof value === 'number' ? value : mistyped(name, 'a number');
  }

  /** Numbers by their names. */
  numbers(name: string): ReadonlyMap<string, number> {
    const value = this.#fields[name];
    const isNumber = (entry: [string, unknown]): entry is [string, number] => typeof entry[1] === 'number';
    // Only the field itself must be an object. Entries that aren't numbers are dropped silently:
    // {"a":1,"b":"x"} gives just a.
    return new Map(
      isJsonObject(value) ? Object.entries(value).filter(isNumber) : mistyped(name, 'an object'),
    );
  }

  flag(name: string): boolean {
    const value = this.#fields[name];
    return typeof value === 'boolean' ? value : mistyped(name, 'true or false');
  }

  flagOrNull(name: string): boolean | null {
    return (this.#fields[name] ?? null) === null ? null : this.flag(name);
  }

  /** An amount as decimal text. */
  amount(name: string): bigint {
    // An amount of 0n passes, because `??` replaces only null.
    return this.amountOrNull(name) ?? mistyped(name, 'an amount');
  }

  /** Null for anything but decimal text. */
  amountOrNull(name: string): bigint | null {
    const value = this.#fields[name];
    // "-5" fits, while "1.5", "+5" and the bare number 5 give null.
    return typeof value === 'string' && /^-?\d+$/.test(value) ? BigInt(value) : null;
  }

  /** One of the names. */
  name<Name extends string>(name: string, names: Readonly<Record<Name, unknown>>): Name {
    return this.nameOrNull(name, names) ?? mistyped(name, `one of ${Object.keys(names).join(', ')}`);
  }

  /** Null for anything but one of the names. */
  nameOrNull<Name extends string>(name: string, names: Readonly<Record<Name, unknown>>): Name | null {
    const value = this.#fields[name];
    // `hasOwn` keeps inherited names such as "toString" from passing.
    return typeof value === 'string' && Object.hasOwn(names, value) ? (value as Name) : null;
  }

  /** A time as ISO 8601 text. */
  time(name: string): Date {
    const time = new Date(this.text(name));
    // An unreadable text makes an invalid `Date` instead of throwing, so it shows only as NaN.
    return Number.isNaN(time.getTime()) ? mistyped(name, 'a time') : time;
  }
}

/**
 * The type `never` lets a call stand as a branch of an expression. The message leaves out the
 * value found.
 */
function mistyped(name: string, wanted: string): never {
  throw new FormatException(`"${name}" is not ${wanted}`);
}
