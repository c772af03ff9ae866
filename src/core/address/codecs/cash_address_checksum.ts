export const cashAddressPrefix = 'bitcoincash:';
/** One for each value of 5 bits. */
export const cashAddressCharacters = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
export const cashChecksumLength = 8;

const generators = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

/** 0 for words of 5 bits that end in their right checksum, which has 40 bits. */
export function cashAddressChecksum(words: readonly number[]): bigint {
  const prefixWords = Array.from(cashAddressPrefix, (letter) =>
    letter === ':' ? 0 : letter.charCodeAt(0) & 31,
  );
  const sum = [...prefixWords, ...words].reduce((sum, word) => {
    const top = Number(sum >> 35n);
    return generators.reduce(
      (next, generator, bit) => ((top >> bit) & 1 ? next ^ generator : next),
      ((sum & 0x7ffffffffn) << 5n) ^ BigInt(word),
    );
  }, 1n);
  return sum ^ 1n;
}
