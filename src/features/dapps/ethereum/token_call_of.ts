const kinds: Readonly<Record<string, 'transfer' | 'approve'>> = {
  a9059cbb: 'transfer',
  '095ea7b3': 'approve',
};

const selectorDigits = 8;
const wordDigits = 64;
const addressDigits = 40;

/** A payment or an allowance of a token. */
export interface TokenCall {
  readonly kind: 'transfer' | 'approve';
  /** Who gets the tokens, or may spend them: 40 hexadecimal digits. */
  readonly account: string;
  readonly amount: bigint;
}

/**
 * What call data in hexadecimal, without "0x" and in small letters, asks of a token. It is read as tokens read it: what
 * follows the arguments doesn't count, nor does what stands before an address, and missing bytes are zeros.
 */
export function tokenCallOf(data: string): TokenCall | null {
  const selector = data.slice(0, selectorDigits);
  const kind = Object.hasOwn(kinds, selector) ? kinds[selector] : undefined;
  if (!kind) {
    return null;
  }
  const words = data.slice(selectorDigits, selectorDigits + 2 * wordDigits).padEnd(2 * wordDigits, '0');
  return {
    kind,
    account: words.slice(wordDigits - addressDigits, wordDigits),
    amount: BigInt(`0x${words.slice(wordDigits)}`),
  };
}
