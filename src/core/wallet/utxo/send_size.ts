/** What spending one coin adds to a transaction, in weight units: a byte has 4, in the witness 1. */
export interface InputSize {
  readonly weight: number;
  /** Its signature lies in the witness. */
  readonly hasWitness: boolean;
}

/**
 * The size that fees count, in virtual bytes. Signatures have 71 bytes at most: those of a larger number are tried
 * again when they are made.
 */
export function sendSize(
  { weight, hasWitness }: InputSize,
  inputCount: number,
  outputScriptLengths: readonly number[],
): number {
  const outputs = outputScriptLengths.map((length) => 8 + compactSize(length) + length);
  const rest = [4, compactSize(inputCount), compactSize(outputs.length), ...outputs, 4];
  const witnessMark = hasWitness ? 2 : 0;
  return Math.ceil((4 * rest.reduce((sum, size) => sum + size) + witnessMark + weight * inputCount) / 4);
}

/** How many bytes a number takes in front of what it counts. */
export function compactSize(count: number): number {
  if (count <= 252) {
    return 1;
  }
  return count <= 0xffff ? 3 : 5;
}
