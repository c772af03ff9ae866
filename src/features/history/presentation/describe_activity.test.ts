/*
 * Pins down the title and subtitle that `describeActivity` gives an activity, and the amount that
 * `shownAmount` picks for a transfer. Transfers go through `groupActivity` first, as the legs of
 * one transaction make up one item. Expected texts are written out in full, so a change of wording
 * shows up here.
 */
import { expect, test } from 'vitest';
import { dollarTokenAssetId } from '#/config/deployment';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { groupActivity } from '#/core/wallet/group_activity';
import { type TransferPurpose, WalletTransfer } from '#/core/wallet/wallet_transfer';
import { describeActivity } from './describe_activity';
import { shownAmount } from './shown_amount';

/**
 * An outgoing transfer of 5 units unless changed. All share the id 'tx', which is what lets
 * several legs become one activity.
 */
const transfer = (changes: Partial<WalletTransfer>) =>
  new WalletTransfer({
    txId: 'tx',
    assetId: 'solana:native',
    amount: 5n,
    incoming: false,
    confirmations: 1,
    timestamp: new Date(1),
    ...changes,
  });

function describe(legs: readonly WalletTransfer[], note: string | null = null) {
  return groupActivity(legs).map((item) => describeActivity(item, note, null));
}
const one = (changes: Partial<WalletTransfer>, note?: string) => describe([transfer(changes)], note)[0];

// Each row holds the purpose, the title and subtitle when the amount is 0, and the title when it
// is 5. For 'unstake' with nothing moved, the title stays 'Unstaked' and the fee goes to the
// subtitle.
test.each<[TransferPurpose | null, string, string | null, string]>([
  [null, 'Network fee', null, 'Sent'],
  ['shield', 'Shield fee', null, 'Sent'],
  ['poolMigration', 'Upgrade fee', null, 'Sent'],
  ['selfTransfer', 'Self-transfer fee', null, 'Sent'],
  ['approval', 'Approval fee', null, 'Sent'],
  ['contractCall', 'Contract fee', null, 'Sent'],
  ['stake', 'Staked', null, 'Staked'],
  ['unstake', 'Unstaked', 'Network fee', 'Unstaked'],
  ['stakeWithdrawal', 'Withdrew stake', null, 'Withdrew stake'],
])(
  'what went out for %s, with nothing moved but the fee and with an amount',
  (purpose, fee, detail, sent) => {
    expect(one({ purpose, amount: 0n })).toEqual({ title: fee, subtitle: detail });
    expect(one({ purpose })).toEqual({ title: sent, subtitle: null });
  },
);

test('who can see a transfer stands before the note, and a purpose says enough by itself', () => {
  expect(one({ incoming: true, privacy: 'shielded' })).toEqual({ title: 'Received', subtitle: 'Shielded' });
  // The spaces around a note are dropped, and below, a note of nothing but a space counts as none.
  expect(one({ privacy: 'mixed' }, ' rent ')?.subtitle).toBe('Partly transparent · rent');
  expect(one({ incoming: true, purpose: 'stakeWithdrawal', privacy: 'shielded' }, ' ')).toEqual({
    title: 'Withdrew stake',
    subtitle: null,
  });
});

// One leg out and one in, of different assets, make a swap. A note takes the place of the pair of
// tickers rather than joining it.
test('a swap names what was sold and bought, unless a note says more', () => {
  const legs = [
    transfer({ assetId: dollarTokenAssetId }),
    transfer({ assetId: nativeAsset(CoinType.zano).id, incoming: true }),
  ];
  expect(describe(legs)).toEqual([{ title: 'Swapped', subtitle: 'tdUSD → ZANO' }]);
  expect(describe(legs, 'savings')).toEqual([{ title: 'Swapped', subtitle: 'savings' }]);
});

test('a private payment shows what arrived, and the note that it left by itself adds nothing', () => {
  const [item] = groupActivity([transfer({ assetId: dollarTokenAssetId })]);
  const payment = { detail: '25 USDT on TRON', note: 'Private Pay: 25 USDT on TRON' };
  const subtitle = (note: string | null) => item && describeActivity(item, note, payment).subtitle;
  // No note and the automatic note both lead to the detail of the payment; a note of the person's
  // own replaces it.
  expect([null, payment.note, 'for Ann'].map(subtitle)).toEqual([payment.detail, payment.detail, 'for Ann']);
});

// With an amount of 0 and a fee of 7, the 7 is shown in the chain's native asset, though the
// transfer was of a token.
test('a fee that stands for the transfer is one of the chain, whatever the transfer was of', () => {
  const nothingMoved = transfer({ assetId: dollarTokenAssetId, amount: 0n });
  expect(shownAmount(nothingMoved.copyWith({ feeAtomic: 7n }))).toEqual({
    amount: 7n,
    asset: nativeAsset(CoinType.zano),
  });
  // Without a known fee the token's own 0 stays, and an amount of 5 is never replaced by the fee.
  expect(shownAmount(nothingMoved)).toMatchObject({ amount: 0n, asset: { id: dollarTokenAssetId } });
  expect(shownAmount(transfer({ feeAtomic: 7n })).amount).toBe(5n);
});
