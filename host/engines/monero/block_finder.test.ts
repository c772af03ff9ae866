import { ed25519 } from '@noble/curves/ed25519.js';
import { beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest';
import { buildForTests } from '../../children/build_for_tests';
import { BlockFinder } from './block_finder';
import { blocksPath, hashesPath } from './daemon_paths';
import { MessageReader, messageOf, textMember } from './storage_message';
import { MadeChain } from './testing/made_chain';
import { bytes, key, MadeWallet, payTo } from './testing/made_transaction';

const viewKey = key(5).toString('hex');
const publicSpendKey = ed25519.Point.BASE.toHex();
const wallet = new MadeWallet(viewKey, [publicSpendKey]);
const image = key(77).toString('hex');
const coin = { getKeyImage: () => ({ getHex: () => image }), getIndex: () => 1 };

let chain: MadeChain;

beforeAll(async () => {
  process.argv[1] = `${await buildForTests()}/main.js`;
}, 60_000);
beforeEach(() => {
  chain = new MadeChain();
  chain.perAnswer = 40;
  chain.grow(19);
  const pay = (amount: number) => ({ transactions: [payTo(wallet, { amount })] });
  chain.grow(2, pay(20));
  chain.grow(48, pay(22));
  chain.grow(5, pay(70));
  const spending = payTo(new MadeWallet(viewKey, [ed25519.Point.BASE.multiply(7n).toHex()]), {
    amount: 75,
    spends: [coin],
  });
  chain.grow(45, { transactions: [spending] });
});

function newFinder(height: number): BlockFinder {
  const finder = new BlockFinder(chain.post, { viewKey, publicSpendKey, addresses: 1 }, height);
  onTestFinished(() => finder.end());
  return finder;
}

function numberIn(message: Uint8Array, wanted: string): number {
  let found = 0;
  const reader = new MessageReader(message);
  reader.section((name, kind) => {
    if (name === wanted) {
      found = kind & 0x80 ? reader.size() : reader.number(kind);
    }
    return false;
  });
  return found;
}
const after = (height: number) => messageOf([textMember('block_ids', chain.hashAt(height))]);

test('leads a wallet from one of its blocks to the next', async () => {
  const finder = newFinder(1);
  expect(await finder.next(1)).toMatchObject({ from: 1, to: 2 });
  expect(finder.answer(hashesPath, after(0))).toBeNull();
  expect(await finder.next(2)).toMatchObject({ from: 20, to: 23 });
  const blocks = finder.answer(blocksPath, after(19))?.body ?? bytes();
  expect([numberIn(blocks, 'start_height'), numberIn(blocks, 'blocks')]).toEqual([19, 4]);
  expect(numberIn(finder.answer(blocksPath, after(22))?.body ?? bytes(), 'blocks')).toBe(0);
  expect(await finder.next(23)).toMatchObject({ from: 39, to: 39 });
  expect(await finder.next(39)).toMatchObject({ from: 70, to: 71 });
  finder.learn([image]);
  expect(await finder.next(71)).toMatchObject({ from: 71, to: 76 });
});

test('lets a wallet with another chain pass over nothing, and ends where the chain has changed', async () => {
  let answersLeft = 2;
  chain.onAsked = () => {
    answersLeft -= 1;
    if (answersLeft === 0) {
      chain.undo(100);
      chain.grow(100);
    }
  };
  const finder = newFinder(1);
  await finder.next(1);
  await finder.next(2);
  const hashes = finder.answer(hashesPath, after(60))?.body ?? bytes();
  expect(Buffer.from(hashes).includes('m_block_ids')).toBe(false);
  expect(await finder.next(39)).toBeNull();
});
