/*
 * Writes a version and hash as text that decodeCashAddress reads back.
 */
import { bech32 } from '@scure/base';
import {
  cashAddressCharacters,
  cashAddressChecksum,
  cashAddressPrefix,
  cashChecksumLength,
} from './cash_address_checksum';
import type { CashAddress } from './decode_cash_address';

export function encodeCashAddress({ version, hash }: CashAddress): string {
  const words = bech32.toWords(Uint8Array.of(version, ...hash));
  // Zeros hold the place of the checksum; writing the result there brings the sum to the 0 that
  // decoding demands.
  const checksum = cashAddressChecksum([...words, ...new Array(cashChecksumLength).fill(0)]);
  // Highest 5 bits first: place 0 shifts by 35, place 7 by 0.
  const checksumWords = Array.from({ length: cashChecksumLength }, (_, place) =>
    Number((checksum >> BigInt(5 * (cashChecksumLength - 1 - place))) & 31n),
  );
  return cashAddressPrefix + [...words, ...checksumWords].map((word) => cashAddressCharacters[word]).join('');
}
