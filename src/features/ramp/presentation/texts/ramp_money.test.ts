/*
 * Pins how amounts are written: fiat money gets its sign, grouped digits and either no decimals or
 * two, while coins keep their digits and end in the ticker.
 */
import { expect, test } from 'vitest';
import { Decimal } from '../../domain/decimal';
import { rampCrypto, rampFiat, rampFiatSymbol } from './ramp_money';

const decimal = (text: string) => Decimal.read(text) ?? expect.fail(`no number: ${text}`);

test.each([
  ['1250', 'usd', '$1,250'],
  ['1250.5', 'usd', '$1,250.50'],
  ['99.5', 'chf', 'CHF 99.50'],
  ['185000', 'jpy', '¥185,000'],
  ['123456789012345678.25', 'eur', '€123,456,789,012,345,678.25'],
  // A stranger's three letters need not be any.
  ['20', 'u$1', '¤20'],
])('%s in %s is written %s', (amount, code, text) => {
  // Intl puts a no-break space after a code such as CHF, while the table is typed with a plain
  // one.
  expect(rampFiat(decimal(amount), code)).toBe(text.replace(' ', '\u00a0'));
  expect(text.replace(' ', '\u00a0').startsWith(rampFiatSymbol(code))).toBe(true);
});

test('coins keep all their digits', () => {
  expect(rampCrypto(decimal('12345.678901234'), 'ETH')).toBe('12,345.678901234 ETH');
});
