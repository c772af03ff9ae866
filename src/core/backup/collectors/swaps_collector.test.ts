/*
 * Checks how swap records from a backup merge with the history on a phone: which fields a record
 * may change, which statuses are refused, and which wallet a swap ends up with. A phone is started
 * before each test, and most tests send it one record with the id cross:1. Some apply the same
 * record again, because a merge that never settles would write at each sync.
 */
import { beforeEach, expect, test } from 'vitest';
import type { SwapHistoryEntry } from '../../swaps/swap_history_entry';
import { sampleSwap } from '../../swaps/testing/sample_swap';
import type { JsonObject } from '../../utils/json_object';
import { recordsOf, TestPhone, zanoWallet } from './testing/test_phone';

/**
 * Has the form of a fingerprint, but belongs to no wallet of the phone.
 */
const stranger = `fp1:${'c'.repeat(64)}`;

const recordOf = (changes: JsonObject = {}): JsonObject => ({
  wallet: zanoWallet,
  route: 'cross',
  providerId: 'swift',
  fromKey: 'BTC:BTC',
  toKey: 'ZANO:ZANO',
  orderId: '1',
  status: 'waiting',
  createdAtMs: 1,
  updatedAtMs: 2,
  amountFrom: '100000',
  amountTo: '5000000000000',
  depositAddress: 'bc1qdeposit',
  depositExtraId: '',
  ...changes,
});

let phone: TestPhone;
let walletId: string;
beforeEach(async () => {
  phone = await TestPhone.start('old');
  ({ walletId } = phone);
});

/**
 * Puts the number of written records before the reasons for skipping. [0] alone therefore means
 * that the record was settled, not refused.
 */
const apply = async (changes: JsonObject) => {
  const { applied, skipped } = await phone.apply('swaps', { 'cross:1': recordOf(changes) });
  return [applied, ...skipped];
};

// The columns are the name, what is stored before (null: nothing), what the record says
// differently from recordOf, and what differs in the entry afterwards.
test.each<[string, Partial<SwapHistoryEntry> | null, JsonObject, Partial<SwapHistoryEntry>]>([
  ['a new one', null, {}, {}],
  ['a newer status', { depositTxId: 'tx', kind: 'privatePay' }, { status: 'success' }, { status: 'success' }],
  ['coins for one that was given up', { status: 'cancelled' }, { status: 'sending' }, { status: 'sending' }],
  ['no address', {}, { status: 'sending', depositAddress: '' }, { status: 'sending' }],
  [
    'only news of what was ordered here',
    { isMadeHere: true },
    {
      status: 'confirming',
      providerId: 'another',
      orderId: '9',
      fromKey: 'ETH:ETH',
      amountFrom: '900000',
      createdAtMs: 9,
      depositAddress: 'bc1qstranger',
    },
    { status: 'confirming' },
  ],
  ['one of an unknown wallet', null, { wallet: stranger }, { walletId: stranger }],
  ['one whose wallet has come since', { walletId: zanoWallet }, {}, {}],
  ['one whose wallet was deleted here', { walletId: 'gone' }, { wallet: stranger }, { walletId: stranger }],
])('takes %s', async (_, stored, changes, becomes) => {
  const before = stored && sampleSwap({ walletId, ...stored });
  if (before) {
    await phone.swaps.upsert(before);
  }
  expect(await apply(changes)).toEqual([1]);
  // With nothing stored before, the record alone has to produce the sample entry.
  expect(phone.swaps.readAll()).toEqual([(before ?? sampleSwap()).copyWith({ walletId, ...becomes })]);
  // The merged entry must now count as settled, even where it kept values that differ from the
  // record's.
  expect(await apply(changes)).toEqual([0]);
});

test('a finished swap never opens again, and none is deleted', async () => {
  const done = sampleSwap({ walletId, status: 'success' });
  await phone.swaps.upsert(done);
  // The record is newer but still says 'waiting', and a later time doesn't reopen a swap that
  // ended.
  expect(await apply({ updatedAtMs: 9 })).toEqual([0, 'cross:1: local status is terminal']);
  expect(await phone.apply('swaps', { 'cross:1': null })).toMatchObject({ applied: 0, deleted: 0 });
  expect(phone.swaps.readAll()).toEqual([done]);
  const [record] = recordsOf({ 'cross:2': recordOf() }).live;
  // No swap that is missing from the history may become a tombstone.
  expect(record && phone.collector('swaps').owns(record, phone.context)).toBe(false);
});

test('whoever calls an order off elsewhere doesn’t end it once its coins were seen here', async () => {
  await phone.swaps.upsert(sampleSwap({ walletId, status: 'exchanging' }));
  expect(await apply({ status: 'cancelled' })).toEqual([0, 'cross:1: its coins were seen here']);
  expect(await apply({ status: 'refunded' })).toEqual([1]);
});

test('whoever calls an order off elsewhere doesn’t end what this phone has paid', async () => {
  const paid = sampleSwap({ walletId, depositTxId: 'tx' });
  await phone.swaps.upsert(paid);
  // No reason is given here: the merge answers the stored entry itself, so nothing is left to
  // write, not even the newer time.
  expect(await apply({ status: 'cancelled', updatedAtMs: 9 })).toEqual([0]);
  expect(phone.swaps.readAll()).toEqual([paid]);
  // Only 'cancelled' is held back for a paid order that is waiting; 'expired' gets through.
  expect(await apply({ status: 'expired' })).toEqual([1]);
});

test('a wallet that was deleted and came back pays no order of before', async () => {
  // The phone has no wallet with this id, so the record's wallet takes over the swap, and
  // isMadeHere is lost with the old id.
  await phone.swaps.upsert(sampleSwap({ walletId: 'deleted', isMadeHere: true }));
  expect(await apply({})).toEqual([1]);
  expect(phone.swaps.readAll()).toEqual([sampleSwap({ walletId })]);
});

test('amounts of some assets have more places in backups', async () => {
  const swap = sampleSwap({ walletId, fromKey: 'TRX:TRX', toKey: 'SOL:SOL', amountFrom: 5n, amountTo: null });
  await phone.swaps.upsert(swap);
  const collected = await phone.collect('swaps');
  // 5 times 10 to the power of 12, as the backup has 12 more places for TRX:TRX.
  expect(collected.get('cross:1')).toMatchObject({ wallet: zanoWallet, amountFrom: '5000000000000' });
  await phone.swaps.clear(walletId);
  await phone.apply('swaps', Object.fromEntries(collected));
  // The missing amountTo comes back as null, and the other amount is divided back to 5.
  expect(phone.swaps.readAll()).toEqual([swap]);
});

test('what the phone has no room for is not written at each sync', async () => {
  const records = Object.fromEntries(
    Array.from({ length: 120 }, (_, index) => [
      `cross:${index}`,
      recordOf({ status: 'success', createdAtMs: index }),
    ]),
  );
  await phone.apply('swaps', records);
  // 20 of the 120 records found no room. They must count as settled, or each sync would try them
  // again.
  expect(await phone.apply('swaps', records)).toMatchObject({ applied: 0 });
  expect(phone.swaps.readAll()).toHaveLength(100);
});
