/*
 * Runs the readers of current and of legacy addresses against shared vectors, and the first also
 * against variants of one valid address that differ in case, prefix, blanks or single characters.
 */
import { expect, test } from 'vitest';
import { canonicalBitcoinCashAddress } from './canonical_bitcoin_cash_address';
import { isLegacyBitcoinCashAddress } from './is_legacy_bitcoin_cash_address';
import vectors from './testing/cash_addresses.json';

const address = 'bitcoincash:qr6m7j9njldwwzlg9v7v53unlr4jkmx6eylep8ekg2';
const body = address.slice('bitcoincash:'.length);

test('addresses of the main network are known by their version and length', () => {
  const known = vectors.addresses.filter((vector) => canonicalBitcoinCashAddress(vector.address));
  // Both lists are sorted, so the order of the vectors doesn't count. Two hexadecimal digits make
  // a byte, hence the halved length.
  expect(known.map(({ version, hash }) => `${version}: ${hash.length / 2}`).sort()).toEqual(
    ['0: 20', '16: 20', '8: 20', '24: 20', '8: 20', '24: 20', '11: 32', '27: 32', '11: 32', '27: 32'].sort(),
  );
  expect(known.every((vector) => vector.address.startsWith('bitcoincash:'))).toBe(true);
});

// Letters may be all small or all capital. A small prefix before a capital body is mixed case and
// gives null.
test.each([
  [body, address],
  [body.toUpperCase(), address],
  [` ${address.toUpperCase()}\n`, address],
  [`Q${body.slice(1)}`, null],
  [`bitcoincash:${body.toUpperCase()}`, null],
  [body.replace('ekg2', 'ekg3'), null],
  [body.replace('qr6m', 'q46m'), null],
  [`bchtest:${body}`, null],
  [`${address}:`, null],
  ['bitcoincash:', null],
  ['', null],
])('"%s" is written as %s', (text, canonical) => {
  expect(canonicalBitcoinCashAddress(text)).toBe(canonical);
});

test('a legacy address is told by its version and checksum', () => {
  for (const { legacy } of vectors.legacy) {
    expect(isLegacyBitcoinCashAddress(` ${legacy} `)).toBe(true);
    // Another last character breaks the checksum; "p" turns into "q" so that the text changes in
    // either case.
    expect(isLegacyBitcoinCashAddress(legacy.replace(/.$/, (last) => (last === 'p' ? 'q' : 'p')))).toBe(
      false,
    );
  }
  expect(isLegacyBitcoinCashAddress(address)).toBe(false);
  expect(isLegacyBitcoinCashAddress('mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn')).toBe(false);
});
