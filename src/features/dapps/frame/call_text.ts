const selectorDigits = 8;
/** What is smaller counts things or names them; what is larger is an address or a hash. */
const [smallestAmount, largestAmount] = [10n ** 6n, 2n ** 96n];

/** Call data as words, of which those are decimal numbers that can differ between two tries: amounts and times. */
export function callText(data: string): string {
  const digits = data.replace(/^0x/, '').toLowerCase();
  const words = digits.slice(selectorDigits).match(/.{1,64}/g) ?? [];
  return [`0x${digits.slice(0, selectorDigits)}`, ...words.map(wordText)].join(' ');
}

function wordText(word: string): string {
  const number = BigInt(`0x${word}`);
  return number >= smallestAmount && number < largestAmount ? `${number}` : `0x${word}`;
}
