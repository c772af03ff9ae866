import { expect, test } from 'vitest';
import { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { CoinType } from '../coins/coin_type';
import { transferStatus } from './transfer_status';

const withoutChain = { ticker: 'X', name: 'X', decimals: 8 };

test.each([
  [nativeAsset(CoinType.zano), 0, 'pool'],
  [nativeAsset(CoinType.zano), 9, 'pending'],
  [nativeAsset(CoinType.zano), 10, 'confirmed'],
  [VerifiedAssets.usdtOnEthereum, 11, 'pending'],
  [VerifiedAssets.usdtOnEthereum, 12, 'confirmed'],
  [nativeAsset(CoinType.bitcoinCash), 0, 'confirmed'],
  [new Asset({ ...withoutChain, id: 'bitcoin:native' }), 6, 'confirmed'],
  [new Asset({ ...withoutChain, id: 'unknown', chain: 'dogecoin' }), 9, 'pending'],
])('%s with %d confirmations is %s', (asset, confirmations, status) => {
  expect(transferStatus(confirmations, asset)).toBe(status);
});
