import type { MoneroWalletFull } from 'monero-ts';
import { beforeEach, expect, test } from 'vitest';
import { KeptCoins } from './kept_coins';
import type { KnownTransfer } from './known_wallet';

interface Coin {
  amount: bigint;
  isSpent: boolean;
  isFrozen: boolean;
}

let coins: Record<'a' | 'b' | 'c', Coin>;
let kept: KeptCoins;

const library = {
  getOutputs: async ({ isFrozen }: { isFrozen?: boolean }) =>
    Object.entries(coins)
      .filter(([, coin]) => isFrozen === undefined || coin.isFrozen === isFrozen)
      .map(([hex, coin]) => ({
        getKeyImage: () => ({ getHex: () => hex }),
        getAmount: () => coin.amount,
        getIsSpent: () => coin.isSpent,
        getIsFrozen: () => coin.isFrozen,
      })),
  freezeOutput: async (image: keyof typeof coins) => {
    coins[image].isFrozen = true;
  },
  thawOutput: async (image: keyof typeof coins) => {
    coins[image].isFrozen = false;
  },
} as unknown as MoneroWalletFull;

beforeEach(() => {
  const coin = (amount: bigint) => ({ amount, isSpent: false, isFrozen: false });
  coins = { a: coin(10n), b: coin(20n), c: coin(40n) };
  kept = new KeptCoins(library);
});

const payment = (hash: string, images: string, cost: bigint) => ({
  hash,
  hex: '',
  coins: images.split(' '),
  cost,
});
const sent = (hash: string, height: number | null): KnownTransfer => ({
  hash,
  height,
  amount: 1n,
  fee: 0n,
  incoming: false,
  timestamp: 0,
});
const frozen = () =>
  Object.entries(coins)
    .filter(([, { isFrozen }]) => isFrozen)
    .map(([image]) => image);

test('the coins of a payment are kept until the library knows it, and its change counts', async () => {
  kept.replace([payment('p', 'a b', 12n)]);
  await kept.update([]);
  expect([frozen(), kept.change]).toEqual([['a', 'b'], 18n]);
  await kept.update([sent('p', null)]);
  expect([frozen(), kept.change]).toEqual([[], 0n]);
  // Its block was undone, and the library has forgotten it.
  await kept.update([]);
  expect(frozen()).toEqual(['a', 'b']);
  kept.replace([]);
  await kept.update([]);
  expect([frozen(), kept.change]).toEqual([[], 0n]);
});

test('what an earlier engine has kept is let go', async () => {
  coins.c.isFrozen = true;
  kept.replace([]);
  await kept.update([]);
  expect(frozen()).toEqual([]);
});

test.each([
  [5n, 'a'],
  [15n, 'a c'],
  [55n, 'a b c'],
  [0n, 'a b c'],
])('a payment of %i XMR takes a coin of one that was given up', async (amount, seen) => {
  const xmr = 10n ** 12n;
  for (const coin of Object.values(coins)) {
    coin.amount *= xmr;
  }
  kept.replace([], [payment('p', 'a', 5n)]);
  await kept.update([]);
  const hidden = await kept.excluding(amount * xmr, async () => frozen());
  expect(['a', 'b', 'c'].filter((image) => !hidden.includes(image)).join(' ')).toBe(seen);
  expect(frozen()).toEqual([]);
});

test('of two payments with the same coin one alone counts', async () => {
  kept.replace([payment('p', 'a b', 12n), payment('q', 'b c', 50n)]);
  await kept.update([]);
  expect([frozen(), kept.change]).toEqual([['a', 'b', 'c'], 58n]);
});

test('a payment is displaced when a block has another one with its coin, and not before', async () => {
  kept.replace([payment('p', 'a b', 12n)]);
  coins.a.isSpent = true;
  await kept.update([sent('other', null)]);
  expect([frozen(), kept.change, kept.displaced]).toEqual([[], 0n, []]);
  await kept.update([sent('other', 7)]);
  expect(kept.displaced).toEqual(['p']);
  // Whatever else waits by then.
  await kept.update([sent('other', 7), sent('next', null)]);
  expect(kept.displaced).toEqual(['p']);
  // The block of the other one was undone.
  await kept.update([sent('other', null)]);
  expect(kept.displaced).toEqual([]);
  coins.a.isSpent = false;
  await kept.update([]);
  expect([frozen(), kept.displaced]).toEqual([['a', 'b'], []]);
});
