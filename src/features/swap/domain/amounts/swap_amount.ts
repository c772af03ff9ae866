import { ServerException } from '#/core/error/exceptions';

/**
 * What a service says an amount is, in atomic units. Digits beyond the asset's own are cut off. Anything that isn't plainly
 * an amount is a `ServerException`, which names the field.
 */
export function swapAmountToAtomic(value: unknown, decimals: number, field: string): bigint {
  const name = `"${field}"`;
  if (value === null || value === undefined) {
    throw new ServerException(`Swap provider response missing ${name}`);
  }
  const text = textOf(value, decimals);
  if (text === null) {
    throw new ServerException(
      `Swap provider sent ${name} as ${typeof value}; expected a decimal string/number`,
    );
  }
  if (text === '') {
    throw new ServerException(`Swap provider sent an empty ${name}`);
  }
  if (/e/i.test(text)) {
    throw new ServerException(`Swap provider sent ${name} in scientific notation: "${text}"`);
  }
  const match = /^([-+]?)(\d*)(?:\.(\d*))?$/.exec(text);
  if (!match) {
    throw new ServerException(`Swap provider sent an unparseable ${name}: "${text}"`);
  }
  const [, sign, whole = '', fraction = ''] = match;
  const atomic = BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
  return sign === '-' ? -atomic : atomic;
}

/** The same; null for an amount that isn't there. */
export function swapAmountToAtomicOrNull(value: unknown, decimals: number, field: string): bigint | null {
  return (value ?? null) === null ? null : swapAmountToAtomic(value, decimals, field);
}

/** Null: no amount looks like this. */
function textOf(value: unknown, decimals: number): string | null {
  if (typeof value === 'string') {
    return value.trim();
  }
  if (typeof value !== 'number') {
    return typeof value === 'bigint' ? `${value}` : null;
  }
  const text = `${value}`;
  if (!text.includes('e')) {
    return text;
  }
  // `toFixed` has an exponent, too, from 10^21 on.
  return Math.abs(value) < 1 ? value.toFixed(decimals) : `${BigInt(value)}`;
}
