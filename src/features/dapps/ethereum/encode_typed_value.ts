/*
 * Encodes one value of EIP-712 typed data as the 32-byte word that goes into the hash. Text and
 * `bytes` are hashed, the other types are padded to a full word, and whatever does not fit its
 * type exactly ends in `mistyped`, which throws.
 */
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { keccak256 } from '#/core/crypto/keccak256';
import { FormatException } from '#/toolkit/format_exception';

const wordLength = 32;
const integerType = /^(u?)int(\d*)$/;
const fixedBytesType = /^bytes(\d+)$/;
const hexadecimal = /^0x(?:[0-9a-f]{2})*$/i;
/**
 * 78 digits are enough for 2^256 - 1. Whether the number fits its type is decided later, in
 * `integerWord`.
 */
const integer = /^(?:-?\d{1,78}|0x[0-9a-f]{1,64})$/i;

/**
 * A single value as 32 bytes. It must be written the way people read it: with anything looser, "false" would be signed
 * as true. Throws a `FormatException`.
 */
export function encodeTypedValue(type: string, value: unknown): Uint8Array {
  switch (type) {
    case 'string':
      return typeof value === 'string' ? keccak256(utf8ToBytes(value)) : mistyped(type);
    case 'bytes':
      return keccak256(bytesOf(type, value));
    case 'bool':
      return typeof value === 'boolean' ? wordOf(value ? 1n : 0n) : mistyped(type);
    case 'address': {
      const bytes = bytesOf(type, value);
      return bytes.length === 20 ? padded(bytes, wordLength - bytes.length) : mistyped(type);
    }
  }
  // "uint8" gives "u" and "8"; a bare "int" gives two empty strings and so 256 bits.
  const [isInteger, unsigned, bits] = integerType.exec(type) ?? [];
  if (isInteger) {
    return integerWord(type, value, { isSigned: unsigned === '', bits: Number(bits || 256) });
  }
  const length = Number(fixedBytesType.exec(type)?.[1] ?? 0);
  const bytes = length > 0 && length <= wordLength ? bytesOf(type, value) : mistyped(type);
  // Fixed bytes stand at the start of the word, while an address stands at its end, after twelve
  // zeros.
  return bytes.length === length ? padded(bytes, 0) : mistyped(type);
}

function integerWord(
  type: string,
  value: unknown,
  { bits, isSigned }: { readonly bits: number; readonly isSigned: boolean },
): Uint8Array {
  // A number beyond the safe integers may have been rounded before it came here.
  const isExact = typeof value === 'bigint' || Number.isSafeInteger(value);
  const isWritten = typeof value === 'string' && integer.test(value);
  if ((!isExact && !isWritten) || bits === 0 || bits > 256 || bits % 8 !== 0) {
    return mistyped(type);
  }
  const number = BigInt(value as bigint | number | string);
  // Cutting to size must change nothing: 256 as uint8 would become 0, and -1 as uint8 255, so both
  // are refused.
  const fitting = isSigned ? BigInt.asIntN(bits, number) : BigInt.asUintN(bits, number);
  return fitting === number ? wordOf(number) : mistyped(type);
}

function wordOf(number: bigint): Uint8Array {
  // A negative number becomes its two's complement: -1 is 64 times f.
  return hexToBytes(
    BigInt.asUintN(256, number)
      .toString(16)
      .padStart(2 * wordLength, '0'),
  );
}

function bytesOf(type: string, value: unknown): Uint8Array {
  return typeof value === 'string' && hexadecimal.test(value) ? hexToBytes(value.slice(2)) : mistyped(type);
}

function padded(bytes: Uint8Array, start: number): Uint8Array {
  const word = new Uint8Array(wordLength);
  word.set(bytes, start);
  return word;
}

function mistyped(type: string): never {
  throw new FormatException(`a value is no ${type}`);
}
