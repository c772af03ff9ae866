// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleSendForm } from '../../../testing/sample_send_state';
import { SendAmountStage } from './send_amount_stage';

afterEach(cleanup);

const { monero, zano } = CoinType;
const { tdUsd } = VerifiedAssets;

test.each<
  [what: string, coin: CoinType, asset: Asset, unlocked: bigint, total: bigint, told: readonly string[]]
>([
  ['a fee that is there', zano, tdUsd, 1n, 4n, []],
  ['a fee whose coins are locked', zano, tdUsd, 0n, 4n, ['4 ZANO locked until confirmed']],
  [
    'a fee that is missing',
    zano,
    tdUsd,
    0n,
    0n,
    ['Add ZANO to cover the network fee', 'The network fee is 0.01 ZANO.'],
  ],
  ['an amount that is locked', monero, nativeAsset(monero), 1n, 4n, ['3 XMR locked until confirmed']],
])('what stands in the way of %s', (_, coin, asset, unlocked, total, told) => {
  const native = nativeAsset(coin);
  const unit = 10n ** BigInt(native.decimals);
  const balances = new Map([
    [native.id, new AssetBalance({ asset: native, total: total * unit, unlocked: unlocked * unit })],
  ]);
  const state = sampleSendForm(coin).copyWith({ asset, balances, amountInput: '2' });
  render(<SendAmountStage state={state} add={() => {}} onPaste={() => {}} />);
  const notices = [...document.querySelectorAll('strong, p')].map(({ textContent }) => textContent);
  expect(notices).toEqual(told);
});
