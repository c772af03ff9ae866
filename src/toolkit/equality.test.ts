/*
 * Puts pairs of values through `equals` in both directions, then sets it against `equalsInFull`
 * for secret fields. The small classes stand for the cases: two `Value`s with the same fields, one
 * with a secret, and a plain class that is compared by identity.
 */
import { expect, test } from 'vitest';
import { equals, equalsInFull } from './equality';
import { Value } from './value';

class Balance extends Value<{ total: bigint; unlocked: bigint }> {}
/**
 * Same fields as `Balance`, so only the class can tell them apart.
 */
class Reserve extends Value<{ total: bigint; unlocked: bigint }> {}
class Unlock extends Value<{ walletId: string; pin: string }> {
  static override readonly secretFields = ['pin'];
}
class Wallet {
  readonly coin = 'zano';
  /**
   * Private fields are not among an object's entries, so a comparison by fields would take two
   * wallets with different accounts for equal.
   */
  #account = 0;
  next() {
    this.#account += 1;
    return this.#account;
  }
}
/**
 * Makes a new object at each call, so that identity never settles the comparison.
 */
const balance = (total: bigint) => new Balance({ total, unlocked: 0n });

// In the row of the sets both have size 2, and each member of the first has an equal in the
// second, but the balance of 2n has none in the first. In the row of the missing field both
// objects have one entry, so the key must be looked up and not just its undefined value.
test.each<[string, unknown, unknown, boolean]>([
  ['not a number', Number.NaN, Number.NaN, true],
  ['both zeros', 0, -0, true],
  ['bigint and number', 1n, 1, false],
  ['null and undefined', null, undefined, false],
  ['null and an object', null, {}, false],
  ['lists by order', [1, 2], [2, 1], false],
  ['a list and its beginning', [1, 2], [1], false],
  ['a list and an object with its keys', [], {}, false],
  ['nested objects', { a: [{ b: null }] }, { a: [{ b: null }] }, true],
  ['a missing and an undefined field', { a: undefined }, { b: undefined }, false],
  ['bytes', Uint8Array.of(1, 2), Uint8Array.of(1, 2), true],
  ['other bytes', Uint8Array.of(1, 2), Uint8Array.of(1, 3), false],
  ['dates', new Date(5), new Date(5), true],
  ['other dates', new Date(5), new Date(6), false],
  [
    'maps in another order',
    new Map([
      ['a', balance(1n)],
      ['b', balance(2n)],
    ]),
    new Map([
      ['b', balance(2n)],
      ['a', balance(1n)],
    ]),
    true,
  ],
  ['maps with another value', new Map([['a', balance(1n)]]), new Map([['a', balance(2n)]]), false],
  ['maps with another key', new Map([['a', undefined]]), new Map([['b', undefined]]), false],
  ['sets in another order', new Set(['a', 'b']), new Set(['b', 'a']), true],
  ['sets of equal values', new Set([balance(1n)]), new Set([balance(1n)]), true],
  [
    'sets, the first within the second only',
    new Set([balance(1n), balance(1n)]),
    new Set([balance(1n), balance(2n)]),
    false,
  ],
  ['values of one class', balance(1n), balance(1n), true],
  ['values of two classes', balance(1n), new Reserve({ total: 1n, unlocked: 0n }), false],
  ['a value and a plain object', balance(1n), { total: 1n, unlocked: 0n }, false],
  ['two wallets that look alike', new Wallet(), new Wallet(), false],
  ['two pending answers', Promise.resolve(1), Promise.resolve(1), false],
])('%s', (_, a, b, expected) => {
  expect(equals(a, b)).toBe(expected);
  // The answer must not depend on which side comes first.
  expect(equals(b, a)).toBe(expected);
});

test('secret fields count only where changes are looked for, at any depth', () => {
  // The list around the value shows that the choice about secrets is carried inwards.
  const first = [new Unlock({ walletId: 'primary', pin: '111111' })];
  const second = [new Unlock({ walletId: 'primary', pin: '222222' })];
  expect(equals(first, second)).toBe(true);
  expect(equalsInFull(first, second)).toBe(false);
  // Equal pins don't help when a field that isn't secret differs.
  expect(equals(first, [new Unlock({ walletId: 'other', pin: '111111' })])).toBe(false);
});
