/*
 * Checks that an outgoing tdUSD transfer is matched to its private payment through the stored swap
 * history. Before each test the history is written straight to fake preferences, and
 * privatePayActivityFor then reads it through the locator.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import { VerifiedAssets } from '../assets/verified_assets';
import { preferencesToken } from '../profile/profile_preferences';
import { SwapHistoryEntry } from '../swaps/swap_history_entry';
import { SwapHistoryStore } from '../swaps/swap_history_store';
import { privatePayActivityFor } from './private_pay_activity';

const assetId = VerifiedAssets.tdUsd.id;
/**
 * The amount is in the smallest units: with the 6 decimals of USDT, 1,025,500,000 reads as
 * 1,025.5.
 */
const entry = new SwapHistoryEntry({
  id: 'cross:1',
  kind: 'privatePay',
  walletId: 'wallet',
  route: 'cross',
  providerId: 'bridge',
  fromKey: 'TDUSD:ZANO',
  toKey: 'USDT:TRX',
  orderId: '1',
  status: 'success',
  createdAt: 1,
  updatedAt: 1,
  amountFrom: 1n,
  amountTo: 1_025_500_000n,
  depositAddress: '',
  depositExtraId: '',
  depositTxId: 'private',
});

beforeEach(async () => {
  const preferences = new FakePreferences();
  // Drops what the last test registered, the history store included, so that the next lookup reads
  // the new preferences.
  await sl.reset();
  sl.registerLazySingleton(preferencesToken, () => preferences);
  const swap = entry.copyWith({ id: 'cross:2', kind: 'swap', depositTxId: 'swap' });
  await new SwapHistoryStore(preferences).upsert(entry, swap);
});

test('a private payment is known by its transaction, although nobody has opened Private Pay', () => {
  expect(privatePayActivityFor({ assetId, incoming: false, txId: 'private' })).toEqual({
    detail: '1,025.5 USDT on TRON',
    note: 'Private Pay: 1,025.5 USDT on TRON',
  });
});

// In turn: a plain swap's transaction, no transaction id, an incoming transfer, and another asset.
test.each([
  { assetId, incoming: false, txId: 'swap' },
  { assetId, incoming: false, txId: '' },
  { assetId, incoming: true, txId: 'private' },
  { assetId: '', incoming: false, txId: 'private' },
])('%o is none', (transfer) => {
  expect(privatePayActivityFor(transfer)).toBeNull();
});
