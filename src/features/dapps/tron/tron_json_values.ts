/*
 * Reads single JSON values of a page's transaction into bigints, texts and bytes. The optional
 * readers take null and undefined for zero or empty, then pass the rest to the strict ones, so a
 * wrong type is an error and never a default.
 */
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { tronAddressBytes } from '#/core/address/codecs/tron_address';
import { FormatException } from '#/toolkit/format_exception';

// How pages write the fields of a transaction. All of these throw a `FormatException` for anything else.

const integer = /^(?:-?\d{1,20}|0x[0-9a-f]{1,16})$/i;
const hexAddress = /^(?:0x)?41[0-9a-f]{40}$/i;
const none = new Uint8Array();

export function requiredInteger(value: unknown): bigint {
  // Fractions, NaN and infinities fail this test and end in the exception, before `BigInt` could
  // throw an error of its own.
  if (typeof value === 'bigint' || (typeof value === 'number' && Number.isInteger(value))) {
    return BigInt(value);
  }
  return typeof value === 'string' && integer.test(value) ? BigInt(value) : mistyped('an integer');
}

export function optionalInteger(value: unknown): bigint {
  // Only null and undefined become zero; an empty text still throws.
  return (value ?? null) === null ? 0n : requiredInteger(value);
}

export function optionalText(value: unknown): string {
  return typeof (value ?? '') === 'string' ? `${value ?? ''}` : mistyped('a text');
}

export function hexBytes(value: unknown): Uint8Array {
  const digits = typeof value === 'string' ? withoutHexPrefix(value) : mistyped('a text');
  return isHexBytes(digits) ? hexToBytes(digits) : mistyped('hexadecimal');
}

export function optionalHex(value: unknown): Uint8Array {
  const text = optionalText(value);
  return text === '' ? none : hexBytes(text);
}

export function optionalUtf8(value: unknown): Uint8Array {
  return utf8ToBytes(optionalText(value));
}

/** In hexadecimal or in Base58. */
export function addressBytes(value: unknown): Uint8Array {
  const text = optionalText(value);
  // The hexadecimal form has 42 digits after any prefix, longer than a Base58 address, so the two
  // can't be confused.
  return hexAddress.test(text) ? hexBytes(text) : tronAddressBytes(text);
}

export function withoutHexPrefix(text: string): string {
  return text.replace(/^0x/i, '');
}

export function isHexBytes(digits: string): boolean {
  // Also true for an empty text, so callers that need content check that themselves.
  return digits.length % 2 === 0 && /^[0-9a-f]*$/i.test(digits);
}

function mistyped(wanted: string): never {
  throw new FormatException(`not ${wanted}`);
}
