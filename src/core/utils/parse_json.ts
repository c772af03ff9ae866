import { FormatException } from '#/toolkit/format_exception';

/** Finds every integer that may be inexact as a number, and some texts that only look like it. */
const longInteger = /(?:^|[\s:,[])-?[1-9]\d{15}/;

const textOrNumber = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\d+(?:\.\d+)?(?:[eE][+-]?\d+)?/g;

/**
 * The one reader for JSON that may carry amounts: an integer that a number can't hold exactly comes as a `bigint`.
 *
 *     parseJson('{"fee":10000000000,"amount":12345678901234567890}');
 *     // { fee: 10000000000, amount: 12345678901234567890n }
 *
 * Any other text than JSON is a `FormatException`, which doesn't quote it: there may be secrets in it.
 */
export function parseJson(text: string): unknown {
  const rounded = parse(text);
  if (!longInteger.test(text)) {
    return rounded;
  }
  // The same document with its large integers as texts shows what they were.
  const quoted = text.replace(textOrNumber, (token) => (isLargeInteger(token) ? `"${token}"` : token));
  return withExactIntegers(rounded, parse(quoted));
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new FormatException('not JSON');
  }
}

function isLargeInteger(token: string): boolean {
  return token.length > 15 && /^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token));
}

function withExactIntegers(rounded: unknown, quoted: unknown): unknown {
  if (typeof rounded === 'number' && typeof quoted === 'string') {
    return BigInt(quoted);
  }
  if (typeof rounded === 'object' && rounded !== null) {
    const values = rounded as Record<string, unknown>;
    const quotedValues = quoted as Record<string, unknown>;
    for (const key of Object.keys(values)) {
      values[key] = withExactIntegers(values[key], quotedValues[key]);
    }
  }
  return rounded;
}
