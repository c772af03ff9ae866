import { kAmountInputFormatters } from './amount_input_formatters';
import { groupThousands } from './group_thousands';

/** The keys of the amount keypad, each with the text that it writes. */
export const keypadKeyLabels = {
  zero: '0',
  one: '1',
  two: '2',
  three: '3',
  four: '4',
  five: '5',
  six: '6',
  seven: '7',
  eight: '8',
  nine: '9',
  decimal: '.',
  backspace: '',
  clear: '',
} as const;

export type KeypadKey = keyof typeof keypadKeyLabels;

const maxWholeDigits = 16;

/** The amount text after a key. A key that would break the limits changes nothing. */
export function applyKeypadKey(text: string, key: KeypadKey, maxDecimals: number): string {
  switch (key) {
    case 'clear':
      return '';
    case 'backspace':
      return text.slice(0, -1);
    case 'decimal':
      return maxDecimals > 0 && !text.includes('.') ? `${text || '0'}.` : text;
    default:
      return appendDigit(text, keypadKeyLabels[key], maxDecimals);
  }
}

function appendDigit(text: string, digit: string, maxDecimals: number): string {
  const [whole = '', fraction] = text.split('.');
  if (fraction !== undefined) {
    return fraction.length < maxDecimals ? text + digit : text;
  }
  if (whole === '0') {
    return digit;
  }
  return whole.length < maxWholeDigits ? text + digit : text;
}

/** A number with its thousands apart, by blanks too: "1,234.5", "1 234". */
const numbers = /(?:[.,]?\d|\s\d{3}(?!\d))+/g;

/**
 * The number in a pasted text, as the keypad would write it: what stands around it goes, and so do digits beyond the
 * decimals. Empty when there is no number, more than one, or one too long for the keypad.
 */
export function keypadInputFrom(text: string, maxDecimals: number): string {
  const [number = '', ...others] = text.match(numbers) ?? [];
  const plain = kAmountInputFormatters.reduce(
    (taken, { formatEditUpdate }) => formatEditUpdate('', taken),
    number,
  );
  const [whole = '', fraction = ''] = plain.split('.');
  const digits = whole.replace(/^0+/, '');
  if (plain === '' || others.length > 0 || digits.length > maxWholeDigits) {
    return '';
  }
  const kept = fraction.slice(0, maxDecimals);
  return (digits || '0') + (kept && `.${kept}`);
}

/** Keypad text for display; one that is half typed keeps its point: "1234." → "1,234." */
export function groupKeypadInput(text: string): string {
  const [whole = '', ...rest] = text.split('.');
  return [groupThousands(whole), ...rest].join('.');
}
