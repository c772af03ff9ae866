import { hexToBytes } from '@noble/hashes/utils.js';

// What contracts answer, in hexadecimal digits with or without "0x" before them. Anybody can write a contract, so an
// answer may be anything.

const wordLength = 32;
const mostDecimals = 77n;

export interface Erc20Metadata {
  readonly decimals: number | null;
  readonly name: string | null;
  readonly symbol: string | null;
}

export function decodeAbiUint(answer: string): bigint | null {
  const digits = digitsOf(answer);
  return /^[0-9a-f]+$/i.test(digits) ? BigInt(`0x${digits}`) : null;
}

/** A text of the ABI, or one of the 32 bytes that some old tokens answer. Null unless it can be shown. */
export function decodeAbiString(answer: string): string | null {
  const digits = digitsOf(answer);
  if (!/^([0-9a-f]{2})+$/i.test(digits)) {
    return null;
  }
  const bytes = hexToBytes(digits);
  if (bytes.length === wordLength) {
    const end = bytes.indexOf(0);
    return printable(end < 0 ? bytes : bytes.subarray(0, end));
  }
  const lengthAt = numberAt(bytes, 0);
  const length = lengthAt === null ? null : numberAt(bytes, lengthAt);
  if (lengthAt === null || length === null) {
    return null;
  }
  const start = lengthAt + wordLength;
  return start + length <= bytes.length ? printable(bytes.subarray(start, start + length)) : null;
}

export function erc20MetadataFrom(decimals: string, name: string, symbol: string): Erc20Metadata {
  const places = decodeAbiUint(decimals);
  return {
    decimals: places !== null && places <= mostDecimals ? Number(places) : null,
    name: decodeAbiString(name),
    symbol: decodeAbiString(symbol),
  };
}

/** Whether there is a contract, by the answer of "eth_getCode". */
export function hasContractCode(code: string): boolean {
  return digitsOf(code) !== '' && decodeAbiUint(code) !== 0n;
}

function digitsOf(answer: string): string {
  return answer.replace(/^0x/, '');
}

/** The word there. Null: it is beyond the end, or counts beyond it. */
function numberAt(bytes: Uint8Array, at: number): number | null {
  if (at + wordLength > bytes.length) {
    return null;
  }
  const value = bytes.subarray(at, at + wordLength).reduce((sum, byte) => sum * 256n + BigInt(byte), 0n);
  return value <= BigInt(bytes.length) ? Number(value) : null;
}

function printable(bytes: Uint8Array): string | null {
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(bytes);
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
    return /[\0-\x1f\x7f]/.test(text) ? null : text.trim() || null;
  } catch {
    return null;
  }
}
