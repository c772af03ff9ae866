import { Value } from './value';

/**
 * Whether two values say the same: primitives, dates, bytes, lists, maps, sets, plain objects and `Value`s by
 * their content, everything else (services, wallets, functions, errors) by identity. The order of map entries
 * and set members doesn't matter. Secret fields of a `Value` are left out.
 */
export function equals(a: unknown, b: unknown): boolean {
  return compare(a, b, false);
}

/**
 * `equals` with the secret fields. For "did it change?": a screen must not keep one wallet's seed phrase because
 * the rest of the record is equal to that of another.
 */
export function equalsInFull(a: unknown, b: unknown): boolean {
  return compare(a, b, true);
}

function compare(a: unknown, b: unknown, secrets: boolean): boolean {
  if (a === b || Object.is(a, b)) {
    return true;
  }
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) {
    return false;
  }
  const prototype = Object.getPrototypeOf(a);
  if (prototype !== Object.getPrototypeOf(b)) {
    return false;
  }
  const same = (x: unknown, y: unknown) => compare(x, y, secrets);
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => same(item, b[index]));
  }
  if (a instanceof Uint8Array && b instanceof Uint8Array) {
    return a.length === b.length && a.every((byte, index) => byte === b[index]);
  }
  if (a instanceof Date && b instanceof Date) {
    return Object.is(a.getTime(), b.getTime());
  }
  if (a instanceof Map && b instanceof Map) {
    return a.size === b.size && [...a].every(([key, value]) => b.has(key) && same(value, b.get(key)));
  }
  if (a instanceof Set && b instanceof Set) {
    return a.size === b.size && isSubset(a, b, same) && isSubset(b, a, same);
  }
  if (a instanceof Value) {
    const { secretFields } = a.constructor as typeof Value;
    return sameFields(a, b, same, secrets ? [] : secretFields);
  }
  return (prototype === Object.prototype || prototype === null) && sameFields(a, b, same, []);
}

type Same = (x: unknown, y: unknown) => boolean;

function isSubset(part: ReadonlySet<unknown>, whole: ReadonlySet<unknown>, same: Same): boolean {
  return [...part].every((member) => whole.has(member) || [...whole].some((other) => same(member, other)));
}

function sameFields(a: object, b: object, same: Same, ignored: readonly string[]): boolean {
  const fields = new Map(Object.entries(b));
  const entries = Object.entries(a);
  return (
    entries.length === fields.size &&
    entries.every(
      ([key, value]) => fields.has(key) && (ignored.includes(key) || same(value, fields.get(key))),
    )
  );
}
