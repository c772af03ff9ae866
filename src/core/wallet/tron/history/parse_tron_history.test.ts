import { expect, test } from 'vitest';
import { tronAddressOf } from '../../../address/codecs/tron_address';
import { writeJson } from '../../../utils/write_json';
import { parseTronTokenTransfers, parseTronTransactions } from './parse_tron_history';

const hex = (digit: string) => `41${digit.repeat(40)}`;
const address = (digit: string) => tronAddressOf(Buffer.from(digit.repeat(40), 'hex'));

const pageOf = (...data: unknown[]) => writeJson({ success: true, data, meta: { fingerprint: '' } });

function txWith({ type = 'TransferContract', value = {}, ...entry }: Record<string, unknown>) {
  const parameter = { value: { owner_address: hex('a'), to_address: hex('b'), ...(value as object) } };
  return {
    txID: 'id',
    blockNumber: 7,
    block_timestamp: 5,
    raw_data: { contract: [{ type, parameter }] },
    ...entry,
  };
}

const internal = (to: string, sun: unknown, rejected?: boolean) => ({
  to_address: hex(to),
  data: { rejected, call_value: { _: sun } },
});

test.each([
  [
    'a transfer',
    txWith({ value: { amount: 9 }, ret: [{ contractRet: 'SUCCESS', fee: 3 }] }),
    { amount: 9n, fee: 3n },
  ],
  ['amounts as text', txWith({ value: { amount: '9007199254740993' } }), { amount: 9007199254740993n }],
  ['a failed one', txWith({ ret: [{ contractRet: 'OUT_OF_ENERGY' }] }), { isSuccess: false }],
  ['without an outcome', txWith({}), { isSuccess: true, fee: 0n, owner: address('a'), to: address('b') }],
  ['a call', txWith({ type: 'TriggerSmartContract', value: { amount: 1, call_value: 2 } }), { amount: 2n }],
  ['another kind', txWith({ type: 'VoteWitnessContract', value: { amount: 1 } }), { amount: 0n }],
  [
    'what contracts paid out',
    txWith({
      internal_transactions: [
        internal('c', 1, false),
        internal('c', '2', false),
        internal('c', 4, true),
        internal('c', 8),
        internal('d', 0, false),
        null,
      ],
    }),
    { internalIn: new Map([[address('c'), 3n]]) },
  ],
])('reads %s', (_, entry, record) => {
  expect(parseTronTransactions(pageOf(entry))).toMatchObject({ records: [record], fingerprint: null });
});

test('leaves out what it can not use', () => {
  const entries = [
    null,
    {},
    txWith({ txID: 1 }),
    txWith({ value: { owner_address: '41' } }),
    txWith({ raw_data: {} }),
  ];
  expect(parseTronTransactions(pageOf(...entries)).records).toEqual([]);
  const transfer = {
    transaction_id: 'id',
    token_info: { address: address('c'), decimals: '6', symbol: 'T' },
    from: address('a'),
    to: address('b'),
    type: 'Transfer',
    value: '12345678901234567890',
    block_timestamp: 5,
  };
  const unusable = [{ value: '-1' }, { value: 'x' }, { token_info: { address: 'T' } }, { from: null }];
  const { records } = parseTronTokenTransfers(
    pageOf(transfer, ...unusable.map((fault) => ({ ...transfer, ...fault }))),
  );
  expect(records).toHaveLength(1);
  expect(records[0]).toMatchObject({ value: 12345678901234567890n, decimals: 6, contract: address('c') });
});

test.each(['<html>', '[]', '{"success":false,"data":[]}', '{"success":true}'])('refuses %s', (body) => {
  expect(() => parseTronTransactions(body)).toThrow(`unexpected response: ${body}`);
});
