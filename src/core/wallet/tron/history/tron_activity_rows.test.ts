import { expect, test } from 'vitest';
import type { Asset } from '../../../assets/asset';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { FeedBuffer } from '../../history/feed_buffer';
import { tronTokenAssetId } from '../tron_token_asset_id';
import { type TronActivityView, tronHistoryRows } from './tron_activity_rows';
import type { TronTokenTransferRecord, TronTxRecord } from './tron_history_records';

const trx = nativeAsset(CoinType.tron);
const known: Asset = trx.copyWith({ id: tronTokenAssetId('token'), ticker: 'T', dustAtomic: 0n });
const newestFirst = (a: { timestampMs: number }, b: { timestampMs: number }) => b.timestampMs - a.timestampMs;

const tx = (fields: Partial<TronTxRecord>): TronTxRecord => ({
  txId: 'a',
  type: 'TriggerSmartContract',
  owner: 'me',
  to: null,
  amount: 0n,
  fee: 5n,
  blockNumber: 100,
  timestampMs: 1_000,
  isSuccess: true,
  internalIn: new Map(),
  ...fields,
});

const transfer = (fields: Partial<TronTokenTransferRecord>): TronTokenTransferRecord => ({
  txId: 'a',
  contract: 'token',
  type: 'Transfer',
  from: 'me',
  to: 'you',
  value: 7n,
  timestampMs: 1_000,
  symbol: 'T',
  decimals: 6,
  ...fields,
});

interface Feeds {
  readonly txs?: readonly TronTxRecord[];
  readonly tokens?: readonly TronTokenTransferRecord[];
  readonly older?: 'txs' | 'tokens';
  readonly view?: Partial<TronActivityView>;
}

function rowsOf({ older, tokens = [], txs = [], view = {} }: Feeds) {
  const txFeed = new FeedBuffer<TronTxRecord>({ keyOf: ({ txId }) => txId, compare: newestFirst });
  const tokenFeed = new FeedBuffer<TronTokenTransferRecord>({
    keyOf: ({ txId, type, value }) => `${txId}${type}${value}`,
    compare: newestFirst,
  });
  txFeed.applyHead({ records: txs, fingerprint: older === 'txs' ? 'more' : null });
  tokenFeed.applyHead({ records: tokens, fingerprint: older === 'tokens' ? 'more' : null });
  const { found, rows } = tronHistoryRows(
    { txs: txFeed, tokens: tokenFeed },
    {
      address: 'me',
      headNumber: 102,
      headTimeMs: 8_500,
      hidesDust: true,
      hidesUnknownTokens: true,
      tokens: new Map([[known.id, known]]),
      ...view,
    },
  );
  const short = rows.map(({ amount, assetId, confirmations, feeAtomic, incoming, purpose }) => [
    assetId === trx.id ? 'TRX' : 'T',
    incoming ? amount : -amount,
    feeAtomic,
    purpose,
    confirmations,
  ]);
  return { found, rows: short };
}

test.each<[string, Feeds, unknown[][]]>([
  [
    'a token paid: one row with the fee',
    { txs: [tx({})], tokens: [transfer({})] },
    [['T', -7n, 5n, null, 3]],
  ],
  [
    'a token paid to oneself',
    { txs: [tx({})], tokens: [transfer({ to: 'me' })] },
    [['TRX', -0n, 5n, 'selfTransfer', 3]],
  ],
  [
    'a swap: the fee belongs to what went out',
    { txs: [tx({})], tokens: [transfer({ from: 'you', to: 'me', value: 9n }), transfer({})] },
    [
      ['T', 9n, null, null, 3],
      ['T', -7n, 5n, null, 3],
    ],
  ],
  [
    'a call that gives back a part',
    { txs: [tx({ amount: 10n, internalIn: new Map([['me', 4n]]) })] },
    [['TRX', -6n, 5n, null, 3]],
  ],
  [
    'tokens bought with TRX: its row has the fee',
    { txs: [tx({ amount: 10n })], tokens: [transfer({ from: 'you', to: 'me' })] },
    [
      ['TRX', -10n, 5n, null, 3],
      ['T', 7n, null, null, 3],
    ],
  ],
  [
    "TRX out of somebody else's call",
    { txs: [tx({ owner: 'you', internalIn: new Map([['me', 20_000n]]) })] },
    [['TRX', 20_000n, null, null, 3]],
  ],
  ['a call that failed', { txs: [tx({ isSuccess: false, amount: 9n })] }, [['TRX', -0n, 5n, 'failed', 3]]],
  [
    'an approval',
    { txs: [tx({})], tokens: [transfer({ type: 'Approval' })] },
    [['TRX', -0n, 5n, 'approval', 3]],
  ],
  ['a call for nothing', { txs: [tx({ fee: 0n })] }, []],
  ['a vote', { txs: [tx({ type: 'VoteWitnessContract' })] }, [['TRX', -0n, 5n, null, 3]]],
  [
    'dust',
    {
      txs: [9_999n, 10_000n].map((amount) =>
        tx({ txId: `${amount}`, type: 'TransferContract', owner: 'you', to: 'me', amount }),
      ),
    },
    [['TRX', 10_000n, null, null, 3]],
  ],
  ['a payment of nothing in the name of this address', { tokens: [transfer({ value: 0n })] }, []],
  ['a token that nobody has added', { tokens: [transfer({ contract: 'other' })] }, []],
  ['a token whose transaction is not listed', { tokens: [transfer({})] }, [['T', -7n, null, null, 3]]],
  [
    'the same before a block was seen',
    { tokens: [transfer({})], view: { headNumber: 0, headTimeMs: 0 } },
    [['T', -7n, null, null, 19]],
  ],
  [
    'a token row that waits for older transactions',
    { txs: [tx({ txId: 'b' })], tokens: [transfer({})], older: 'txs' },
    [['TRX', -0n, 5n, 'contractCall', 3]],
  ],
  [
    'a transaction that waits for older tokens',
    { txs: [tx({ txId: 'b', timestampMs: 999 })], tokens: [transfer({})], older: 'tokens' },
    [['T', -7n, null, null, 3]],
  ],
])('%s', (_, feeds, rows) => {
  expect(rowsOf(feeds).rows).toEqual(rows);
});

test('tokens that only the history knows are handed on, with a fitting name', () => {
  const strange = transfer({ contract: 'other', symbol: ' ODD\n', decimals: 8 });
  const tokens = [strange, transfer({ txId: 'b', contract: 'nameless', symbol: ' ' })];
  const { found, rows } = rowsOf({ tokens, view: { hidesUnknownTokens: false } });
  expect(rows).toHaveLength(2);
  expect(found).toMatchObject([
    { id: tronTokenAssetId('other'), ticker: 'ODD', decimals: 8, contract: 'other' },
  ]);
});
