import { bech32 } from '@scure/base';

export interface CashAddress {
  /** Says what the hash is of, and how long it is. */
  readonly version: number;
  readonly hash: Uint8Array;
}

const prefix = 'bitcoincash';
const checksumLength = 8;
const characters = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
const generators = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

/** What a lower-case address with its prefix "bitcoincash:" says. Throws when it is none. */
export function decodeCashAddress(address: string): CashAddress {
  const words = Array.from(address.slice(prefix.length + 1), (character) => characters.indexOf(character));
  const prefixWords = Array.from(prefix, (letter) => letter.charCodeAt(0) & 31);
  if (
    !address.startsWith(`${prefix}:`) ||
    words.includes(-1) ||
    checksumOf([...prefixWords, 0, ...words]) !== 0n
  ) {
    throw new RangeError('not a Bitcoin Cash address');
  }
  const [version = -1, ...hash] = bech32.fromWords(words.slice(0, -checksumLength));
  return { version, hash: Uint8Array.from(hash) };
}

/** 0 for words that end in their right checksum, which has 40 bits. */
function checksumOf(words: readonly number[]): bigint {
  const sum = words.reduce((sum, word) => {
    const top = Number(sum >> 35n);
    return generators.reduce(
      (next, generator, bit) => ((top >> bit) & 1 ? next ^ generator : next),
      ((sum & 0x7ffffffffn) << 5n) ^ BigInt(word),
    );
  }, 1n);
  return sum ^ 1n;
}
