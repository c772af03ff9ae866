import { expect, test, vi } from 'vitest';
import { contractTokenSpecFor } from '../../../assets/contract_token_spec';
import { CoinType } from '../../../coins/coin_type';
import { erc20ApproveCallData, erc20TransferCallData } from '../../accounts/erc20_call_data';
import type { EthTokenTxRecord, EthTxRecord } from './eth_records';
import { type EvmActivityView, type EvmHistoryLists, evmActivityRows } from './evm_activity_rows';

const addressOf = (digit: string) => `0x${digit.repeat(40)}`;
const [me, friend, router, unknownToken] = ['a', 'b', 'c', 'd'].map(addressOf) as [
  string,
  string,
  string,
  string,
];
const tokens = contractTokenSpecFor(CoinType.ethereum)?.builtInTokens ?? [];
const usdt = tokens.find(({ ticker }) => ticker === 'USDT')?.contract?.toLowerCase() ?? '';

const at = (minute: number) => new Date(Date.UTC(2026, 0, 1, 0, minute));

/** What I sent to the token, the router or a friend, for a fee of 5. */
function native(hash: string, fields: Partial<EthTxRecord> = {}): EthTxRecord {
  return {
    hash,
    from: me.toUpperCase().replace('X', 'x'),
    to: friend,
    value: 0n,
    fee: 5n,
    timestamp: at(1),
    confirmations: 9,
    failed: false,
    input: '0x',
    blockNumber: 100,
    ...fields,
  };
}

function transfer(hash: string, fields: Partial<EthTokenTxRecord> = {}): EthTokenTxRecord {
  return {
    hash,
    from: me,
    to: friend,
    contract: usdt,
    value: 7n,
    symbol: 'USDT',
    decimals: 6,
    fee: 5n,
    timestamp: at(1),
    confirmations: 9,
    blockNumber: 100,
    ...fields,
  };
}

/** "hash: what came in or went out, its fee and its purpose", the newest first. */
function rowsOf(lists: Partial<EvmHistoryLists>, view: Partial<EvmActivityView> = {}): string[] {
  const rows = evmActivityRows(
    { native: [], tokens: [], internal: [], ...lists },
    {
      address: me,
      tip: 110,
      hidesDust: true,
      hidesUnknownTokens: true,
      tokens: new Map(tokens.map((token) => [token.id, token])),
      onTokenFound: () => {},
      ...view,
    },
  );
  return rows.map(({ amount, assetId, feeAtomic, incoming, purpose, txId }) => {
    const asset = { 'ethereum:native': 'ETH', [`ethereum:${usdt}`]: 'USDT' }[assetId] ?? 'other';
    const fee = feeAtomic === null ? '' : ` fee ${feeAtomic}`;
    return `${txId}: ${incoming ? '+' : '-'}${amount} ${asset}${fee}${purpose ? ` ${purpose}` : ''}`;
  });
}

const approve = native('1', { to: usdt, input: erc20ApproveCallData(7n, router), timestamp: at(1) });
const swap = native('2', { to: router, input: '0x12345678', timestamp: at(2) });
const spent = transfer('2', { to: router, timestamp: at(2) });
const big = 10n ** 13n;

const cases: readonly (readonly [string, Partial<EvmHistoryLists>, readonly string[]])[] = [
  ['a payment', { native: [native('1', { value: 3n })] }, ['1: -3 ETH fee 5']],
  ['one that failed', { native: [native('1', { value: 3n, failed: true })] }, ['1: -0 ETH fee 5 failed']],
  ['one to itself', { native: [native('1', { value: 3n, to: me })] }, ['1: -0 ETH fee 5 selfTransfer']],
  ['income', { native: [native('1', { from: friend, to: me, value: big })] }, [`1: +${big} ETH`]],
  ['dust', { native: [native('1', { from: friend, to: me, value: 3n })] }, []],
  ['a call', { native: [swap] }, ['2: -0 ETH fee 5 contractCall']],
  [
    "a token's payment",
    { native: [native('1', { to: usdt })], tokens: [transfer('1')] },
    ['1: -7 USDT fee 5'],
  ],
  [
    "a token's payment that its own list doesn't have yet",
    { native: [native('1', { to: usdt, input: erc20TransferCallData(7n, friend) })] },
    ['1: -7 USDT fee 5'],
  ],
  [
    'tokens sent to itself',
    { native: [native('1', { to: usdt })], tokens: [transfer('1', { to: me })] },
    ['1: -0 ETH fee 5 selfTransfer'],
  ],
  ["a look-alike's transfer of nothing", { tokens: [transfer('1', { value: 0n })] }, []],
  [
    'one call that pays and gets tokens: its fee stands with what went out',
    { native: [swap], tokens: [transfer('2', { from: router, to: me, value: big }), transfer('2')] },
    [`2: +${big} USDT`, '2: -7 USDT fee 5'],
  ],
  ['an approval and what it allowed', { native: [swap, approve], tokens: [spent] }, ['2: -7 USDT fee 10']],
  [
    'an approval that only the first spending takes in',
    {
      native: [{ ...swap, hash: '3', timestamp: at(3) }, swap, approve],
      tokens: [{ ...spent, hash: '3', timestamp: at(3) }, spent],
    },
    ['3: -7 USDT fee 5', '2: -7 USDT fee 10'],
  ],
  [
    'an approval long before what it allowed',
    { native: [{ ...swap, timestamp: at(61) }, approve], tokens: [{ ...spent, timestamp: at(61) }] },
    ['2: -7 USDT fee 5', '1: -0 ETH fee 5 approval'],
  ],
  [
    'an approval for somebody else',
    { native: [{ ...swap, to: friend }, approve], tokens: [spent] },
    ['2: -7 USDT fee 5', '1: -0 ETH fee 5 approval'],
  ],
  [
    'a payment by a contract, and one to it',
    {
      internal: [
        native('1', { from: router, to: me, value: big, fee: null }),
        native('2', { to: router, value: big }),
      ],
    },
    [`1: +${big} ETH`],
  ],
];

test.each(cases)('%s', (_, lists, expected) => {
  expect(rowsOf(lists)).toEqual(expected);
});

test('the user may see dust and unknown tokens, which are learnt then', () => {
  const strange = transfer('1', {
    contract: unknownToken,
    from: friend,
    to: me,
    symbol: ' FREE\n ',
    decimals: 9,
  });
  const unnamed = { ...strange, hash: '2', contract: friend, symbol: null };
  const lists = { tokens: [strange, unnamed, transfer('3', { value: 0n })] };
  const onTokenFound = vi.fn();
  expect(rowsOf(lists, { onTokenFound })).toEqual([]);
  expect(onTokenFound).not.toHaveBeenCalled();
  expect(rowsOf(lists, { onTokenFound, hidesDust: false, hidesUnknownTokens: false })).toEqual([
    '1: +7 other',
    '2: +7 other',
    '3: -0 USDT',
  ]);
  const found = { id: `ethereum:${unknownToken}`, ticker: 'FREE', name: 'FREE', decimals: 9 };
  expect(onTokenFound.mock.calls).toEqual([[expect.objectContaining(found)]]);
});

test('the age of a payment by a contract comes from its block when the indexer has none', () => {
  const paid = native('1', { from: router, to: me, value: big, confirmations: 0 });
  const depth = (tip: number) =>
    evmActivityRows(
      { native: [], tokens: [], internal: [paid] },
      {
        address: me,
        tip,
        hidesDust: true,
        hidesUnknownTokens: true,
        tokens: new Map(),
        onTokenFound: () => {},
      },
    ).map(({ confirmations }) => confirmations);
  expect([depth(110), depth(0)]).toEqual([[11], [12]]);
});
