import { bech32 } from '@scure/base';
import {
  cashAddressCharacters,
  cashAddressChecksum,
  cashAddressPrefix,
  cashChecksumLength,
} from './cash_address_checksum';

export interface CashAddress {
  /** Says what the hash is of, and how long it is. */
  readonly version: number;
  readonly hash: Uint8Array;
}

/** What a lower-case address with its prefix "bitcoincash:" says. Throws when it is none. */
export function decodeCashAddress(address: string): CashAddress {
  const words = Array.from(address.slice(cashAddressPrefix.length), (character) =>
    cashAddressCharacters.indexOf(character),
  );
  if (!address.startsWith(cashAddressPrefix) || words.includes(-1) || cashAddressChecksum(words) !== 0n) {
    throw new RangeError('not a Bitcoin Cash address');
  }
  const [version = -1, ...hash] = bech32.fromWords(words.slice(0, -cashChecksumLength));
  return { version, hash: Uint8Array.from(hash) };
}
