/** The places of its arguments. */
interface TokenFunction {
  readonly kind: 'transfer' | 'approve';
  /** How many there are. */
  readonly words: number;
  /** Behind them stands what the receiver is told. */
  readonly hasMessage?: boolean;
  readonly account: number;
  /** Null: it allows all that there is. */
  readonly amount: number | null;
  /** Whose tokens move. */
  readonly source?: number;
  /** Which of a collection they are, of each of which there are many. */
  readonly number?: number;
  /** Whose tokens these are, where one contract keeps the allowances of all. */
  readonly token?: number;
  /** It allows all that there is, or nothing. */
  readonly isForAll?: boolean;
  /** What was allowed before stays allowed, too. */
  readonly adds?: boolean;
}

const transfer: TokenFunction = { kind: 'transfer', words: 2, account: 0, amount: 1 };
const transferFrom: TokenFunction = { kind: 'transfer', words: 3, source: 0, account: 1, amount: 2 };
const approve: TokenFunction = { kind: 'approve', words: 2, account: 0, amount: 1 };

/**
 * Of many tokens, DAI among them, an owner moves their own by "transferFrom", "move" and "push" as by "transfer"; of
 * others, LINK among them, by "transferAndCall". Collectibles leave by "safeTransferFrom", which has three forms; in the
 * first two their number stands where others have an amount. "increaseAllowance" and "increaseApproval" give away as much
 * as "approve", and "setApprovalForAll" and "authorizeOperator" everything. Whatever has no name here is told to be unknown.
 */
const functions: Readonly<Record<string, TokenFunction>> = {
  a9059cbb: transfer,
  b753a98c: transfer,
  '4000aea0': { ...transfer, hasMessage: true },
  '23b872dd': transferFrom,
  bb35783b: transferFrom,
  '42842e0e': transferFrom,
  b88d4fde: { ...transferFrom, hasMessage: true },
  f242432a: { ...transferFrom, words: 4, number: 2, amount: 3, hasMessage: true },
  '095ea7b3': approve,
  '39509351': { ...approve, adds: true },
  d73dd623: { ...approve, adds: true },
  a22cb465: { ...approve, isForAll: true },
  '959b8c3f': { ...approve, words: 1, amount: null },
};

/** "Permit2", to which people allow a token once; from then on they say there who may take how much of it. */
const allowanceKeeper = '000000000022d473030f116ddee9f6b43ac78ba3';
const keeperFunctions: typeof functions = {
  '87517c45': { kind: 'approve', words: 4, token: 0, account: 1, amount: 2 },
};

export function isAllowanceKeeper(address: string): boolean {
  return address.toLowerCase() === `0x${allowanceKeeper}`;
}

/** Who keeps the allowances of a market, which takes what a signed order names and nothing else. */
const marketKeeper = '0xc92e8bdf79f0507f65a392b0ab4667716bfe0110';

/** An allowance for one of these gives nothing to anybody before a further signature. */
export function waitsForSignature(spender: string): boolean {
  return isAllowanceKeeper(spender) || spender.toLowerCase() === marketKeeper;
}

export const everything = 2n ** 256n - 1n;

const selectorDigits = 8;
const wordDigits = 64;
const addressDigits = 40;

/** A payment or an allowance of a token. */
export interface TokenCall {
  readonly kind: 'transfer' | 'approve';
  /** The token's own contract, as all addresses here: 40 hexadecimal digits. */
  readonly token: string;
  /** Who gets the tokens, or may spend them. */
  readonly account: string;
  readonly amount: bigint;
  /** Which of a collection, if there can be many of each; null otherwise. */
  readonly number: bigint | null;
  /** An allowance that comes on top of the earlier one. */
  readonly adds: boolean;
  /** An allowance of nothing, or for nobody: it only ends earlier ones, whatever it names. */
  readonly takesBack: boolean;
  /**
   * There is nothing in the data but the arguments. Otherwise a contract that isn't known to be a token could read another
   * account there.
   */
  readonly isExact: boolean;
  /** The receiver reads a message with it, such as for whom it is. */
  readonly hasMessage: boolean;
}

interface CallParties {
  readonly contract: string;
  readonly wallet: string;
}

/**
 * What call data in hexadecimal, without "0x" and in small letters, asks of a token. It is read as tokens read it: what
 * follows the arguments doesn't count, nor does what stands before an address, and missing bytes are zeros. What moves the
 * tokens of others is no payment of the wallet's own.
 */
export function tokenCallOf(data: string, { contract, wallet }: CallParties): TokenCall | null {
  const selector = data.slice(0, selectorDigits);
  const known = contract === allowanceKeeper ? keeperFunctions : functions;
  const called = Object.hasOwn(known, selector) ? known[selector] : undefined;
  if (!called) {
    return null;
  }
  const { kind, account, adds = false, amount, isForAll = false, number, source, token } = called;
  const accounts = [account, source, token].filter((place) => place !== undefined);
  const wordAt = (place: number) => {
    const start = selectorDigits + place * wordDigits;
    return data.slice(start, start + wordDigits).padEnd(wordDigits, '0');
  };
  const accountAt = (place: number) => wordAt(place).slice(-addressDigits);
  const numberAt = (place: number) => BigInt(`0x${wordAt(place)}`);
  const isCleanAt = (place: number) => /^0{24}/.test(wordAt(place));
  if (source !== undefined && accountAt(source) !== wallet) {
    return null;
  }
  const asked = amount === null ? everything : numberAt(amount);
  const takesBack = kind === 'approve' && ((isForAll && asked === 0n) || /^0*$/.test(accountAt(account)));
  return {
    kind,
    token: token === undefined ? contract : accountAt(token),
    account: accountAt(account),
    amount: takesBack ? 0n : isForAll ? everything : asked,
    number: number === undefined ? null : numberAt(number),
    adds,
    takesBack,
    isExact:
      known === keeperFunctions || (accounts.every(isCleanAt) && data.length === lengthOf(called, numberAt)),
    hasMessage: called.hasMessage === true && numberAt(called.words + 1) > 0n,
  };
}

/** In digits. A message comes with its place, its length, and zeros up to the end of a word. */
function lengthOf({ hasMessage = false, words }: TokenFunction, numberAt: (place: number) => bigint): number {
  const isInPlace = hasMessage && numberAt(words) === BigInt((words + 1) * 32);
  const messageWords = isInPlace ? 2 + Math.ceil(Number(numberAt(words + 1)) / 32) : 0;
  return selectorDigits + (words + messageWords) * wordDigits;
}
