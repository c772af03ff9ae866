import { expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { networkFeeModel } from '#/core/money/network_fee_model';
import { isFeeAboveWorth, sendFeeApprox, sendFeeText } from './send_fee_texts';

const { bitcoin, ethereum, solana, tron } = CoinType;
const { usdcOnEthereum: usdc, usdtOnEthereum: usdt } = VerifiedAssets;
const ether = 10n ** 18n;

test.each([
  ['TRON lets it go for nothing', tron, 0n, 'Free (daily allowance)', null],
  ['TRON takes its fee', tron, 1_100_000n, '1.1 TRX', '≈ $0.33'],
  ['nobody knows the price', solana, 5_000n, '0.000005 SOL', null],
] as const)('a fee where %s', (_, coin, fee, text, approx) => {
  expect(sendFeeText(fee, nativeAsset(coin), networkFeeModel(coin))).toBe(text);
  expect(sendFeeApprox(coin, fee, new Map([[nativeAsset(tron).id, 0.3]]))).toBe(approx);
});

test.each([
  ['half an ether for 3 USDT', ethereum, usdt, 3_000_000n, ether / 2n, true],
  ['a usual one for 3 USDT', ethereum, usdt, 3_000_000n, ether / 10_000n, false],
  ['half an ether for 3 USDC that nobody has a price of', ethereum, usdc, 3_000_000n, ether / 2n, true],
  [
    'one for a token that nobody has a price of',
    ethereum,
    usdc.copyWith({ id: 'ethereum:0x1' }),
    1n,
    ether,
    false,
  ],
  ['more than the coins that it moves', bitcoin, nativeAsset(bitcoin), 1_000n, 1_001n, true],
  ['as much as the coins that it moves', bitcoin, nativeAsset(bitcoin), 1_000n, 1_000n, false],
])('a fee above the worth of a payment: %s', (_, coin, asset, amount, fee, isAbove) => {
  const usdPrices = new Map([
    [usdt.id, 1],
    [nativeAsset(ethereum).id, 3000],
  ]);
  expect(isFeeAboveWorth(coin, { asset, amount, fee }, usdPrices)).toBe(isAbove);
});
