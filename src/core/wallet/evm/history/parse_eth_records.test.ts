import { expect, test } from 'vitest';
import { parseInternalTxList, parseTokenTxList, parseTxList } from './parse_eth_records';

const answerOf = (...result: readonly unknown[]) => ({ status: '1', message: 'OK', result });
const item = {
  hash: '0xAB',
  from: '0x1',
  to: '0x2',
  value: '12345678901234567890',
  gasUsed: '21000',
  gasPrice: 2,
  timeStamp: '1700000000',
  confirmations: '7',
  blockNumber: '100',
};

test('numbers come as texts or as numbers, and what is missing has a meaning', () => {
  const { isFull, records } = parseTxList(answerOf(item, 'rubbish', { hash: '0xCD' }));
  expect(isFull).toBe(false);
  expect(records).toEqual([
    {
      hash: '0xAB',
      from: '0x1',
      to: '0x2',
      value: 12345678901234567890n,
      fee: 42_000n,
      timestamp: new Date(1_700_000_000_000),
      confirmations: 7,
      failed: false,
      input: '',
      blockNumber: 100,
    },
    expect.objectContaining({ hash: '0xCD', value: 0n, fee: null, confirmations: 0, blockNumber: null }),
  ]);
});

test('a page is full by what the indexer sent, used or not', () => {
  const items = Array.from({ length: 10 }, () => item);
  expect(parseTokenTxList(answerOf(...items))).toEqual({ records: [], isFull: true });
});

test('failure is told in two ways, to payments by contracts in one', () => {
  const failed = [{ isError: '1' }, { isError: '0', txreceipt_status: '0' }, { txreceipt_status: '1' }];
  const items = answerOf(...failed.map((signs) => ({ ...item, ...signs })));
  expect(parseTxList(items).records.map((record) => record.failed)).toEqual([true, true, false]);
  expect(parseInternalTxList(items).records.map((record) => record.failed)).toEqual([true, false, false]);
  expect(parseInternalTxList(answerOf({ transactionHash: '0xEF' }, {})).records).toMatchObject([
    { hash: '0xEF' },
  ]);
});

test.each([
  [{ status: '0', message: 'No transactions found', result: null }, null],
  [{ status: '0', message: 'NOTOK', result: [] }, null],
  [{ status: '0', message: 'NOTOK', result: 'Invalid API Key' }, 'indexer answered: NOTOK (Invalid API Key)'],
  [{ status: '1', message: 'OK', result: 'rubbish' }, 'the result is not a list'],
  [['rubbish'], 'unexpected response shape: ["rubbish"]'],
])('%j', (answer, message) => {
  if (message === null) {
    expect(parseTxList(answer)).toEqual({ records: [], isFull: false });
  } else {
    expect(() => parseTxList(answer)).toThrow(
      expect.objectContaining({ name: 'EthHistoryUnavailableException', message }),
    );
  }
});
