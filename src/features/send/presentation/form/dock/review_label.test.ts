/*
 * Runs reviewLabel over one sample form with a few fields changed in each case, so a row shows
 * which obstacle gets named. The balances come in three sets: all unlocked, mostly locked after a
 * payment, and a mix of the two.
 */
import { expect, test } from 'vitest';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleSendForm } from '../../../testing/sample_send_state';
import type { SendState } from '../../send_state';
import { reviewLabel } from './review_label';

const { tdUsd } = VerifiedAssets;
const zano = nativeAsset(CoinType.zano);
/** 2 ZANO and 5 tdUSD. */
const form = sampleSendForm(CoinType.zano).copyWith({
  amountInput: '1',
  balances: new Map(
    [
      new AssetBalance({ asset: zano, total: 2n * 10n ** 12n, unlocked: 2n * 10n ** 12n }),
      new AssetBalance({ asset: tdUsd, total: 50_000n, unlocked: 50_000n }),
    ].map((balance) => [balance.asset.id, balance]),
  ),
});

/** 2 ZANO and 5 tdUSD, most of which is the change of the last payment. */
const afterPayment = new Map(
  [
    new AssetBalance({ asset: zano, total: 2n * 10n ** 12n, unlocked: 0n }),
    new AssetBalance({ asset: tdUsd, total: 50_000n, unlocked: 10_000n }),
  ].map((balance) => [balance.asset.id, balance]),
);
/**
 * The later entry wins in a Map: ZANO is back to 2 of 2 unlocked, while tdUSD keeps 1 of 5.
 */
const feeIsFree = new Map([...afterPayment, ...[...form.balances].filter(([id]) => id === zano.id)]);

// With feeIsFree, 5 tdUSD is covered by the total but not by the 1 unlocked, so it reads as
// locked; 6 is more than the total and reads as not enough. A locked fee is named even before an
// amount is typed. And 5 tdUSD being 50,000 units, 0.00001 is finer than one unit.
test.each<[string, Partial<SendState>]>([
  ['Review', {}],
  ['Review', { asset: tdUsd, amountInput: '5' }],
  ['Enter an amount', { amountInput: '' }],
  ['Enter an amount', { amountInput: '0.' }],
  ['Check the amount', { asset: tdUsd, amountInput: '0.00001' }],
  ['Not enough ZANO', { amountInput: '2' }],
  ['Not enough tdUSD', { asset: tdUsd, amountInput: '6' }],
  ['Add ZANO for the fee', { asset: tdUsd, balances: new Map() }],
  ['ZANO locked', { balances: afterPayment }],
  ['ZANO locked', { balances: afterPayment, asset: tdUsd, amountInput: '' }],
  ['Not enough ZANO', { balances: feeIsFree, amountInput: '2' }],
  ['tdUSD locked', { balances: feeIsFree, asset: tdUsd, amountInput: '5' }],
  ['Not enough tdUSD', { balances: feeIsFree, asset: tdUsd, amountInput: '6' }],
  ['Add a recipient', { destination: ' ' }],
  ['Finding the @alias…', { destination: '@alice', aliasStatus: 'resolving' }],
  ['Check the @alias', { destination: '@alice', aliasStatus: 'invalid' }],
])('"%s" for %o', (label, changes) => {
  expect(reviewLabel(form.copyWith(changes))).toBe(label);
});
