import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

type FieldValue = Uint8Array | string | bigint;

const varint = 0n;
const lengthDelimited = 2n;

/**
 * A message of protocol buffers. Give the fields by ascending number. What is zero or empty is left out, as everybody
 * does: with one other byte a transaction has another id.
 */
export function protoMessage(
  ...fields: readonly (readonly [number: number, value: FieldValue])[]
): Uint8Array {
  return concatBytes(...fields.map(([number, value]) => protoField(BigInt(number), value)));
}

function protoField(number: bigint, value: FieldValue): Uint8Array {
  if (typeof value === 'bigint') {
    return value === 0n
      ? new Uint8Array()
      : concatBytes(varintBytes(number * 8n + varint), varintBytes(value));
  }
  const bytes = typeof value === 'string' ? utf8ToBytes(value) : value;
  return bytes.length === 0
    ? bytes
    : concatBytes(varintBytes(number * 8n + lengthDelimited), varintBytes(BigInt(bytes.length)), bytes);
}

/** Seven bits a byte, the lowest first. */
function varintBytes(value: bigint): Uint8Array {
  const bytes: number[] = [];
  let left = value;
  for (; left >= 128n; left /= 128n) {
    bytes.push(Number(left % 128n) + 128);
  }
  return Uint8Array.of(...bytes, Number(left));
}
