import { expect, test } from 'vitest';
import { VerifiedAssets } from '../assets/verified_assets';
import { isDustTransfer } from './is_dust_transfer';
import { WalletTransfer } from './wallet_transfer';

const { tron, ethx } = VerifiedAssets;

test.each([
  ['below the threshold', true, 5_000n, tron, true],
  ['at the threshold', true, 10_000n, tron, false],
  ['sent', false, 5_000n, tron, false],
  ['sent, nothing but a fee', false, 0n, tron, false],
  ['nothing, of an unknown asset', true, 0n, null, true],
  ['little of an unknown asset', true, 1n, null, false],
  ['little of an asset without a threshold', true, 1n, ethx, false],
])('%s', (_, incoming, amount, asset, isDust) => {
  const transfer = new WalletTransfer({
    txId: 't',
    assetId: 'a',
    amount,
    incoming,
    confirmations: 1,
    timestamp: new Date(0),
  });
  expect(isDustTransfer(transfer, asset)).toBe(isDust);
});
