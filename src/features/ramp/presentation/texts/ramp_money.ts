import { groupKeypadInput } from '#/core/money/keypad_input';
import type { Decimal } from '../../domain/decimal';

/** "$1,250", "CHF 99.50": the cents only where there are any. */
export function rampFiat(amount: Decimal, code: string): string {
  const places = amount.places === 0 ? 0 : 2;
  // As a text the number keeps all its digits.
  return formatOf(code, places).format(amount.text as Intl.StringNumericLiteral);
}

/** What stands before the number, with the blank that belongs between them: "$", "CHF ". */
export function rampFiatSymbol(code: string): string {
  const parts = formatOf(code, 0).formatToParts(0);
  const number = parts.findIndex(({ type }) => type === 'integer');
  return parts
    .slice(0, number)
    .map(({ value }) => value)
    .join('');
}

/** "1,234.5 ETH" */
export function rampCrypto(amount: Decimal, ticker: string): string {
  return `${groupKeypadInput(amount.text)} ${ticker}`;
}

function formatOf(code: string, places: number): Intl.NumberFormat {
  return new Intl.NumberFormat('en-US', {
    style: 'currency',
    currency: /^[a-z]{3}$/i.test(code) ? code : unknownCurrency,
    minimumFractionDigits: places,
    maximumFractionDigits: places,
  });
}

/** The sign for money of which nobody knows what it is. */
const unknownCurrency = 'XXX';
