import { expect, test } from 'vitest';
import { tronTokenAssetId, tronTokenContractOf } from './tron_token_asset_id';

const usdt = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

test('the asset id of a token names its contract', () => {
  expect(tronTokenContractOf(tronTokenAssetId(` ${usdt}\n`))).toBe(usdt);
  expect(['tron:native', `tron: ${usdt}`, `ethereum:${usdt}`].map(tronTokenContractOf)).toEqual([
    null,
    null,
    null,
  ]);
});
