import { expect, test } from 'vitest';
import { computeLedger, type LedgerInput, laterLedger } from './compute_ledger';
import { livePendingSends } from './live_pending_sends';
import type { ParsedTransaction } from './parsed_transaction';

const scripts = new Map(
  (['receive', 'change'] as const).map((chain) => [
    chain,
    { chain, index: 0, address: chain, script: chain, scriptHash: chain },
  ]),
);

type Output = readonly [script: string, value: number, token?: 'token'];

const transaction = (inputs: readonly string[], ...outputs: readonly Output[]): ParsedTransaction => ({
  inputs,
  outputs: outputs.map(([script, value, token]) => ({
    script,
    value: BigInt(value),
    hasTokens: token !== undefined,
  })),
});

const now = new Date('2026-01-01T00:00:00Z');

function ledgerOf(transactions: Record<string, ParsedTransaction>, other: Partial<LedgerInput> = {}) {
  const { coins, transfers } = computeLedger({
    assetId: 'bitcoincash:native',
    transactions: new Map(Object.entries(transactions)),
    scripts,
    heights: new Map(),
    blockTimes: new Map(),
    firstSeen: new Map(),
    tipHeight: 0,
    now,
    ...other,
  });
  return {
    coins: coins.map(
      ({ txid, index, value, isImmature }) => `${txid}:${index} ${value}${isImmature ? ' young' : ''}`,
    ),
    transfers: transfers.map(({ txId, amount, incoming, feeAtomic, purpose }) =>
      [txId, incoming ? amount : -amount, feeAtomic, purpose].join(' ').trim(),
    ),
  };
}

const income = transaction(['x:0'], ['receive', 2_000]);

test.each([
  ['a payment', { a: income }, ['a:0 2000'], ['a 2000']],
  [
    'a send with change',
    { a: income, b: transaction(['a:0'], ['stranger', 1_000], ['change', 500]) },
    ['b:1 500'],
    ['a 2000', 'b -1000 500'],
  ],
  [
    'a send to oneself',
    { a: income, b: transaction(['a:0'], ['receive', 1_800]) },
    ['b:0 1800'],
    ['a 2000', 'b 0 200 selfTransfer'],
  ],
  [
    'a send that others pay for too',
    { a: income, b: transaction(['a:0', 'y:0'], ['stranger', 9_000], ['change', 500]) },
    ['b:1 500'],
    ['a 2000', 'b -1500'],
  ],
  [
    'tokens that come and go',
    {
      a: transaction(['x:0'], ['receive', 1_000, 'token']),
      b: transaction(['a:0'], ['receive', 900, 'token']),
    },
    ['b:0 900'],
    [],
  ],
  ['a transaction of others', { a: transaction(['x:0'], ['stranger', 5]) }, [], []],
])('%s', (_, transactions, coins, transfers) => {
  expect(ledgerOf(transactions as Record<string, ParsedTransaction>)).toEqual({ coins, transfers });
});

test.each([
  [199, ['a:0 2000']],
  [198, ['a:0 2000 young']],
])('a reward of block 100 at height %i', (tipHeight, coins) => {
  const heights = new Map([['a', 100]]);
  expect(ledgerOf({ a: transaction([], ['receive', 2_000]) }, { heights, tipHeight }).coins).toEqual(coins);
});

test('after blocks without anything for the wallet the ledger is what it would be if it were computed anew', () => {
  const heights = new Map([
    ['reward', 100],
    ['old', 50],
    ['waiting', -1],
    ['ahead', 151], // The server had heard of its block a moment before it told of the chain's end.
  ]);
  const at = (tipHeight: number) =>
    computeLedger({
      assetId: 'bitcoincash:native',
      transactions: new Map([
        ['reward', transaction([], ['receive', 2_000])],
        ...['old', 'waiting', 'ahead'].map(
          (txid) => [txid, transaction([`${txid}:9`], ['change', 5])] as const,
        ),
      ]),
      scripts,
      heights,
      blockTimes: new Map(),
      firstSeen: new Map(),
      tipHeight,
      now,
    });
  for (const tipHeight of [151, 198, 199]) {
    expect(laterLedger(at(150), heights, tipHeight)).toEqual(at(tipHeight));
  }
});

test('unconfirmed transfers come first, then the latest', () => {
  const { transfers } = ledgerOf(
    { old: income, new: income, waiting: income, just: income },
    {
      heights: new Map([
        ['old', 5],
        ['new', 6],
        ['waiting', 0],
        ['just', -1],
      ]),
      blockTimes: new Map([
        [5, 5_000],
        [6, 6_000],
      ]),
      firstSeen: new Map([
        ['waiting', 100],
        ['just', 200],
      ]),
      tipHeight: 6,
    },
  );
  expect(transfers.map((row) => row.split(' ')[0])).toEqual(['just', 'waiting', 'new', 'old']);
});

test('a pending send lives as long as its coins, and behind the one whose change it spends', () => {
  const second = transaction(['first:1'], ['stranger', 400]);
  const first = transaction(['a:0'], ['stranger', 1_000], ['change', 500]);
  const live = (
    sent: Record<string, readonly [number, ParsedTransaction]>,
    listed: object = { a: income },
  ) => [
    ...livePendingSends({
      listed: new Map(Object.entries(listed)),
      candidates: new Map(
        Object.entries(sent).map(([txid, [sentAt, sentTransaction]]) => [
          txid,
          { sentAt, transaction: sentTransaction },
        ]),
      ),
      scripts,
    }).keys(),
  ];
  expect(live({ second: [9_000, second], first: [9_001, first] })).toEqual(['first', 'second']);
  expect(live({ first: [9_000, first] }, { a: income, first })).toEqual([]);
  expect(live({ first: [9_000, first] }, { a: income, other: transaction(['a:0']) })).toEqual([]);
  // Two for one coin in the same second: the one that was recorded first.
  expect(live({ z: [9_000, first], b: [9_000, first] })).toEqual(['z']);
});
