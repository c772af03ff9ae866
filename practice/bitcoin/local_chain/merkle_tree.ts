import { hashTwice } from './hash_twice';

/** Hashes transactions in pairs up to one root. Ids and hashes are written the way people read them. */
export class MerkleTree {
  /** From the transactions up to the root. */
  readonly #levels: readonly (readonly Buffer[])[];

  constructor(ids: readonly string[]) {
    const levels: Buffer[][] = [ids.map((id) => Buffer.from(id, 'hex').reverse())];
    for (let level = levels[0] ?? []; level.length > 1; levels.push(level)) {
      level = level.flatMap((left, index) =>
        index % 2 === 0 ? [hashTwice(Buffer.concat([left, level[index + 1] ?? left]))] : [],
      );
    }
    this.#levels = levels;
  }

  get root(): string {
    return written(this.#levels.at(-1)?.[0]);
  }

  /** What the transaction at this position is hashed with, level by level, to arrive at the root. */
  branchOf(position: number): string[] {
    return this.#levels.slice(0, -1).map((level, height) => {
      const index = position >> height;
      return written(level[index ^ 1] ?? level[index]);
    });
  }
}

function written(hash: Buffer | undefined): string {
  if (!hash) {
    throw new RangeError('A block has at least one transaction.');
  }
  return Buffer.from(hash).reverse().toString('hex');
}
