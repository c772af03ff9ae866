/*
 * Checks the length and leading mark of a lookup table's data and returns the keys after its
 * header in base58.
 */
import { base58 } from '@scure/base';
import { SolanaWireFormatException } from './solana_wire_reader';

const headerLength = 56;
const keyLength = 32;
const tableMark = 1;

/** The addresses in a lookup table's account. */
export function parseSolanaLookupTable(data: Uint8Array): readonly string[] {
  // 120 bytes hold (120 - 56) / 32 = 2 addresses. The length is tested before the mark, since
  // getUint32 would throw a RangeError on fewer than four bytes.
  const count = (data.length - headerLength) / keyLength;
  if (
    !Number.isInteger(count) ||
    count < 0 ||
    new DataView(data.buffer, data.byteOffset).getUint32(0, true) !== tableMark
  ) {
    throw new SolanaWireFormatException('not a lookup table');
  }
  return Array.from({ length: count }, (_, place) => {
    const start = headerLength + place * keyLength;
    return base58.encode(data.subarray(start, start + keyLength));
  });
}
