import { fixedText } from '../bridge/fixed_text';
import { UnreadableAnswerException } from '../unreadable_answer_exception';

/**
 * What a service says an amount is, in atomic units. Digits beyond the asset's own are cut off. Anything that isn't plainly
 * an amount is an `UnreadableAnswerException`, which names the field.
 */
export function swapAmountToAtomic(value: unknown, decimals: number, field: string): bigint {
  const name = `"${field}"`;
  if (value === null || value === undefined) {
    throw new UnreadableAnswerException(`Swap provider response missing ${name}`);
  }
  const text = amountText(value, decimals);
  if (text === null) {
    throw new UnreadableAnswerException(
      `Swap provider sent ${name} as ${typeof value}; expected a decimal string/number`,
    );
  }
  if (text === '') {
    throw new UnreadableAnswerException(`Swap provider sent an empty ${name}`);
  }
  if (/e/i.test(text)) {
    throw new UnreadableAnswerException(`Swap provider sent ${name} in scientific notation: "${text}"`);
  }
  const match = /^([-+]?)(\d*)(?:\.(\d*))?$/.exec(text);
  if (!match) {
    throw new UnreadableAnswerException(`Swap provider sent an unparseable ${name}: "${text}"`);
  }
  const [, sign, whole = '', fraction = ''] = match;
  const atomic = BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
  return sign === '-' ? -atomic : atomic;
}

/** The same; null for an amount that isn't there. */
export function swapAmountToAtomicOrNull(value: unknown, decimals: number, field: string): bigint | null {
  return (value ?? null) === null ? null : swapAmountToAtomic(value, decimals, field);
}

/** As JSON has it; a number that JavaScript writes with an exponent gets so many places. Null: no amount looks like this. */
export function amountText(value: unknown, places: number): string | null {
  if (typeof value === 'string') {
    return value.trim();
  }
  if (typeof value === 'number') {
    const text = `${value}`;
    return text.includes('e') ? fixedText(value, places) : text;
  }
  return typeof value === 'bigint' ? `${value}` : null;
}
