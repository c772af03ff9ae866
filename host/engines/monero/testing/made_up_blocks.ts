import { sectionsMember, textMember } from '../storage_message';
import { bytes, key, section } from './made_transaction';

const output = (fill: number) => bytes(0, 3, key(fill), fill);
const withLength = (extra: Uint8Array) => bytes((extra.length % 128) | 128, extra.length >> 7, extra);

interface MadeUpBlock {
  readonly previous?: Uint8Array;
  /** That of a transaction which spends the coin with key image 4. */
  readonly extra: Uint8Array;
  /** As the block tells. */
  readonly transactions?: number;
}

/** As it lies in a daemon's answer, with a reward for two. */
export function madeUpBlock({ previous = key(0), extra, transactions = 1 }: MadeUpBlock): Uint8Array {
  const hashes = Array.from({ length: transactions }, () => key(0));
  const block = bytes(
    ...[16, 16, 1, previous, Buffer.alloc(4)],
    ...[2, 60, 1, 0xff, 9, 2, output(1), output(2), withLength(bytes(1, key(3))), 0],
    ...[transactions, ...hashes],
  );
  const spending = bytes(
    ...[2, 0, 1, 2, 0, 2, 5, 7, key(4)],
    ...[2, output(5), output(6), withLength(extra)],
  );
  return section(textMember('block', block), sectionsMember('txs', 1, section(textMember('blob', spending))));
}
