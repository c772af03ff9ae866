/*
 * Checks how loose replies of the wallet's engine become the balances and payments that pages get.
 * Both tests share `rows`: the first reads balances and assets from it, the second takes from it
 * the decimals that scale the amounts of payments. The inputs mix good entries with broken ones,
 * which must drop out without an error.
 */
import { expect, test } from 'vitest';
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import {
  companionAssets,
  companionBalanceRows,
  companionDecimalsByAsset,
  companionTransactions,
  companionZanoBalance,
} from './companion_wallet_data';

/**
 * The 7 and the entry without an id must leave no asset. ZANO stands second and tells no decimals,
 * which tries both the order and the default of 12.
 */
const rows = companionBalanceRows({
  wi: {
    balances: [
      7,
      { asset_info: { asset_id: 'gold', ticker: 'GLD', full_name: 'Gold', decimal_point: 2 }, total: 150 },
      { asset_info: { asset_id: zanoAssetId, ticker: 'ZANO' }, total: 2n ** 62n, unlocked_balance: 5 },
      { asset_info: { ticker: 'nameless' }, total: 9 },
    ],
  },
});

test('pages see the balances that the engine tells, ZANO first', () => {
  // 2^62 is 4611686018427387904, and twelve decimals put the point after 4611686. A plain number
  // can't hold that many digits exactly, so this fails if the total is ever turned into one.
  expect(companionZanoBalance(rows)).toBe('4611686.018427387904');
  expect(companionZanoBalance([])).toBe('0');
  expect(companionAssets(rows)).toEqual([
    {
      name: '',
      ticker: 'ZANO',
      assetId: zanoAssetId,
      decimalPoint: 12,
      balance: '4611686.018427387904',
      unlockedBalance: '0.000000000005',
    },
    {
      name: 'Gold',
      ticker: 'GLD',
      assetId: 'gold',
      decimalPoint: 2,
      balance: '1.5',
      unlockedBalance: '0',
    },
  ]);
});

test('pages see payments by their parts, and neither service transactions nor broken comments', () => {
  const part = { amount: 125, asset_id: 'gold', is_income: true };
  const history = {
    transfers: [
      { is_service: true, tx_hash: 'service' },
      {
        tx_hash: 'first',
        height: 0,
        fee: 10_000_000_000,
        comment: 'th\uFFFDnks',
        employed_entries: { spent: [{ index: 1 }, { index: 0 }] },
        subtransfers_by_pid: [{ payment_id: 'ab', subtransfers: [part] }, { subtransfers: [7] }],
      },
      { txid: 'second', height: 9, comment: 'thanks', subtransfers: [{ amount: 1_000_000_000_000 }] },
    ],
  };
  // The list must have just these two entries, though fields left out here go unchecked. Gold has
  // 2 decimals, so 125 is 1.25. The second payment names no asset and falls back to 12.
  expect(companionTransactions(history, companionDecimalsByAsset(rows))).toMatchObject([
    {
      isConfirmed: false,
      txHash: 'first',
      paymentId: 'ab',
      comment: '',
      fee: '0.01',
      isInitiator: true,
      transfers: [{ amount: '1.25', assetId: 'gold', incoming: true, paymentId: 'ab' }],
    },
    {
      isConfirmed: true,
      txHash: 'second',
      height: 9,
      paymentId: '',
      comment: 'thanks',
      isInitiator: false,
      transfers: [{ amount: '1', assetId: '', incoming: false, paymentId: '' }],
    },
  ]);
});
