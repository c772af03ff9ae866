import { type Address, type EncodedAccount, getAddressDecoder, getAddressEncoder } from '@solana/kit';

export const lookupTableProgram = 'AddressLookupTab1e1111111111111111111111111' as Address;

/** Before the addresses. */
const headerLength = 56;

/** The data of a table that is in use and that nobody may change. */
export function writeLookupTable(addresses: readonly Address[]): Uint8Array {
  const header = Buffer.alloc(headerLength);
  header.writeUInt32LE(1);
  header.writeBigUInt64LE(2n ** 64n - 1n, 4); // The slot in which it goes out of use.
  return Buffer.concat([
    header,
    ...addresses.map((address) => getAddressEncoder().encode(address) as Uint8Array),
  ]);
}

export function readLookupTable(data: EncodedAccount['data']): readonly Address[] {
  const count = Math.floor((data.length - headerLength) / 32);
  return Array.from({ length: count }, (_, index) =>
    getAddressDecoder().decode(data, headerLength + index * 32),
  );
}
