/*
 * Runs a table of payments through sendTotal and compares both texts. In the chain's own coin,
 * amount, fee and setup become one sum; for a token the native cost stands apart in plus.
 */
import { expect, test } from 'vitest';
import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sendTotal } from './send_total';

const { tdUsd, ethereum: eth, solana: sol, usdcOnSolana: usdc, usdtOnTron: usdt } = VerifiedAssets;

// For USDC, 5,000 + 2,039,280 = 2,044,280 units at nine decimals, hence '0.00204428 SOL'.
test.each<
  [asset: Asset, amount: bigint, fee: bigint, setup: bigint | null, text: string, plus: string | null]
>([
  // A fee that four decimals would hide is seen in the sum.
  [eth, 2n * 10n ** 18n, 21_000n * 10n ** 9n, null, '2.000021 ETH', null],
  [sol, 10n ** 9n, 5_000n, 890_880n, '1.000895 SOL', null],
  [usdc, 10n ** 6n, 5_000n, 2_039_280n, '1 USDC', '0.00204428 SOL'],
  [tdUsd, 12_345_600n, 10_000_000_000n, null, '1,234.56 tdUSD', '0.01 ZANO'],
  [usdt, 5_000_000n, 27_500_000n, null, '5 USDT', '27.5 TRX'],
  // Of the daily allowance.
  [usdt, 5_000_000n, 0n, null, '5 USDT', null],
])('%s: %i and %i for the fee', (asset, amount, fee, setup, text, plus) => {
  // An asset without a chainCoin is priced as one on Zano.
  const coin = asset.chainCoin ?? CoinType.zano;
  expect(sendTotal(coin, { amount, asset, fee }, setup)).toEqual({ text, plus });
});
