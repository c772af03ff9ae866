import { expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { networkFeeModel } from '#/core/money/network_fee_model';
import { sendFeeApprox, sendFeeText } from './send_fee_texts';

const { solana, tron } = CoinType;

test.each([
  ['TRON lets it go for nothing', tron, 0n, 'Free (daily allowance)', null],
  ['TRON takes its fee', tron, 1_100_000n, '1.1 TRX', '≈ $0.33'],
  ['nobody knows the price', solana, 5_000n, '0.000005 SOL', null],
] as const)('a fee where %s', (_, coin, fee, text, approx) => {
  expect(sendFeeText(fee, nativeAsset(coin), networkFeeModel(coin))).toBe(text);
  expect(sendFeeApprox(coin, fee, new Map([[nativeAsset(tron).id, 0.3]]))).toBe(approx);
});
