import { expect, test } from 'vitest';
import { readBlocks } from './read_blocks';
import { messageOf, sectionsMember } from './storage_message';
import { bytes, key } from './testing/made_transaction';
import { madeUpBlock } from './testing/made_up_blocks';

function read(extra: Uint8Array, transactions = 1) {
  const block = madeUpBlock({ extra, transactions });
  return readBlocks(messageOf([sectionsMember('blocks', 1, block)]));
}

test('reads all outputs of a reward, and all keys of a transaction', () => {
  const { tests, keyImages, odd } = read(bytes(1, key(7), 2, 1, 0, 1, key(8), 4, 2, key(9), key(10)));
  const found = tests.map((each) => [
    each.key[0],
    ...each.outputs.map(({ index, tag }) => `${index}: ${tag}`),
  ]);
  expect(found).toEqual([
    [3, '0: 1', '1: 2'],
    [7, '0: 5', '1: 6'],
    [8, '0: 5', '1: 6'],
    [9, '0: 5'],
    [10, '1: 6'],
  ]);
  expect(keyImages).toEqual([[1, key(4)]]);
  expect(odd.size).toBe(0);
});

test('leaves blocks that it does not understand to the wallet', () => {
  const plain = bytes(1, key(7));
  expect(read(bytes(plain, 99)).odd.size).toBe(1);
  expect(read(bytes(plain, 4, 1, key(9))).odd.size).toBe(1);
  expect(read(plain, 2).odd.size).toBe(1);
});
