interface TokenFunction {
  readonly kind: 'transfer' | 'approve';
  /** Its first argument is whose tokens move. */
  readonly namesSource?: boolean;
  /** It allows all that there is, or nothing. */
  readonly isForAll?: boolean;
}

/**
 * Of many tokens, DAI among them, an owner moves their own by "transferFrom", "move" and "push" as by "transfer"; of
 * others, LINK among them, by "transferAndCall". Collectibles leave by "safeTransferFrom", which has three forms; their
 * number stands where others have an amount. "increaseAllowance" and "increaseApproval" give away as much as "approve",
 * and "setApprovalForAll" a whole collection. Whatever has no name here is told to be unknown.
 */
const functions: Readonly<Record<string, TokenFunction>> = {
  a9059cbb: { kind: 'transfer' },
  b753a98c: { kind: 'transfer' },
  '4000aea0': { kind: 'transfer' },
  '23b872dd': { kind: 'transfer', namesSource: true },
  bb35783b: { kind: 'transfer', namesSource: true },
  '42842e0e': { kind: 'transfer', namesSource: true },
  b88d4fde: { kind: 'transfer', namesSource: true },
  f242432a: { kind: 'transfer', namesSource: true },
  '095ea7b3': { kind: 'approve' },
  '39509351': { kind: 'approve' },
  d73dd623: { kind: 'approve' },
  a22cb465: { kind: 'approve', isForAll: true },
};

const everything = 2n ** 256n - 1n;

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
 * follows the arguments doesn't count, nor does what stands before an address, and missing bytes are zeros. `wallet` has
 * 40 such digits: what moves the tokens of others is no payment of its own.
 */
export function tokenCallOf(data: string, wallet: string): TokenCall | null {
  const selector = data.slice(0, selectorDigits);
  const called = Object.hasOwn(functions, selector) ? functions[selector] : undefined;
  if (!called) {
    return null;
  }
  const { kind, isForAll = false, namesSource = false } = called;
  const wordAt = (place: number) => {
    const start = selectorDigits + place * wordDigits;
    return data.slice(start, start + wordDigits).padEnd(wordDigits, '0');
  };
  const accountAt = (place: number) => wordAt(place).slice(-addressDigits);
  if (namesSource && accountAt(0) !== wallet) {
    return null;
  }
  const first = namesSource ? 1 : 0;
  const amount = BigInt(`0x${wordAt(first + 1)}`);
  return { kind, account: accountAt(first), amount: isForAll && amount > 0n ? everything : amount };
}
