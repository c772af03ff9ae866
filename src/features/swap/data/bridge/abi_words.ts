const digitsOfWord = 64;

/** The 32 bytes at this place of a contract's answer, as a number. Null: there are none. */
export function wordAt(answer: string, place: number): bigint | null {
  const start = place * digitsOfWord;
  const word = answer.replace(/^0x/, '').slice(start, start + digitsOfWord);
  return /^[0-9a-f]{64}$/i.test(word) ? BigInt(`0x${word}`) : null;
}

/** The address at the end of an answer. Null: there is none, or the zero address. */
export function addressIn(answer: string): string | null {
  const digits = answer.replace(/^0x/, '').slice(-40);
  return /^[0-9a-f]{40}$/i.test(digits) && !/^0+$/.test(digits) ? `0x${digits}` : null;
}
