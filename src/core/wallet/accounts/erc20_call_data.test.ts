import { expect, test } from 'vitest';
import { erc20AssetId, erc20ContractOf } from '../evm/erc20_asset_id';
import { callDataBytes, erc20AllowanceCallData, erc20TransferCallData } from './erc20_call_data';

const address = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const word = `000000000000000000000000${address.slice(2).toLowerCase()}`;

test('addresses and amounts fill a word each', () => {
  expect(erc20TransferCallData(1n, address)).toBe(`0xa9059cbb${word}${'0'.repeat(63)}1`);
  expect(erc20AllowanceCallData(address, address)).toBe(`0xdd62ed3e${word}${word}`);
  expect(callDataBytes(erc20TransferCallData(255n, address)).subarray(-2)).toEqual(Uint8Array.of(0, 255));
  expect(() => callDataBytes('0xabc')).toThrow();
});

test("a token's id names its contract", () => {
  expect(erc20ContractOf(erc20AssetId(address))).toBe(address.toLowerCase());
  expect(
    ['ethereum:native', `tron:${address}`, `ETHEREUM:${address}`, `${erc20AssetId(address)}0`].map(
      erc20ContractOf,
    ),
  ).toEqual([null, null, null, null]);
});
