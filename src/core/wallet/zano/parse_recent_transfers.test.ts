/*
 * Feeds hand-written replies to `parseRecentTransfers` and compares the transfers that come out.
 * The cases cover splitting a transaction by asset, defaults, confirmations and hidden dust; the
 * first three share a tip of 100 with dust shown.
 */
import { expect, test } from 'vitest';
import { VerifiedAssets } from '../../assets/verified_assets';
import { WalletTransfer } from '../wallet_transfer';
import { parseRecentTransfers } from './parse_recent_transfers';

const shown = { tip: 100, hideDust: false };
const { tdUsd } = VerifiedAssets;

test('each asset that a transaction moved is a transfer of its own', () => {
  // The grouped rows win, so the flat row with amount 1 must not turn up. The first grouped row
  // takes the entry's `is_income`, the second has its own, and the text row is dropped.
  const entry = {
    tx_hash: 'ab',
    height: 91,
    timestamp: 1_700_000_000,
    fee: '10000000000',
    comment: 'rent',
    is_income: false,
    subtransfers_by_pid: [
      { payment_id: '', subtransfers: [{ asset_id: tdUsd.id, amount: 2n ** 64n - 1n }] },
      { subtransfers: [{ amount: '7', is_income: true }, 'not a row'] },
    ],
    subtransfers: [{ amount: 1 }],
  };
  // The tip counts too: 100 - 91 + 1 = 10 confirmations.
  const shared = {
    txId: 'ab',
    confirmations: 10,
    timestamp: new Date('2023-11-14T22:13:20Z'),
    feeAtomic: 10_000_000_000n,
    comment: 'rent',
  };
  expect(parseRecentTransfers({ transfers: [entry] }, shown)).toEqual([
    new WalletTransfer({ ...shared, assetId: tdUsd.id, amount: 2n ** 64n - 1n, incoming: false }),
    new WalletTransfer({ ...shared, assetId: '', amount: 7n, incoming: true }),
  ]);
});

test('what an entry lacks has a default', () => {
  // The null is skipped, so the first transfer comes from the object after it.
  const [transfer] = parseRecentTransfers({ transfers: [null, { amount: 'much', height: 0 }] }, shown);
  expect(transfer).toEqual(
    new WalletTransfer({
      txId: '',
      assetId: '',
      amount: 0n,
      incoming: true,
      confirmations: 0,
      timestamp: new Date(0),
    }),
  );
  expect(parseRecentTransfers({ transfers: {} }, shown)).toEqual([]);
});

// Height 105 would give 100 - 105 + 1 = -4, which is held at 0.
test.each([
  [100, 1],
  [101, 0],
  [105, 0],
])('at height %i a transfer has %i confirmations', (height, confirmations) => {
  const [transfer] = parseRecentTransfers({ transfers: [{ height }] }, shown);
  expect(transfer?.confirmations).toBe(confirmations);
});

test('an entry is hidden when all its legs are dust', () => {
  const dust = { asset_id: tdUsd.id, amount: 99, is_income: true };
  const unknown = { asset_id: 'ff', amount: 1, is_income: true };
  const sent = { amount: 0, is_income: false };
  const entryOf = (...subtransfers: object[]) => ({ subtransfers });
  // The first and last entries go. The second stays with both legs (99 and 1) because of the
  // unknown asset, and the third because it was sent.
  const transfers = [entryOf(dust), entryOf(dust, unknown), entryOf(sent), { amount: 0 }];
  const amounts = parseRecentTransfers({ transfers }, { tip: 1, hideDust: true }).map(({ amount }) => amount);
  expect(amounts).toEqual([99n, 1n, 0n]);
});
