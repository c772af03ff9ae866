import { expect, test } from 'vitest';
import { parseTronChainFees } from './tron_chain_fees';
import { tronOriginEnergyShare } from './tron_contract_energy_terms';
import { quoteTronFee, tronFeeLimitSun } from './tron_fee_quote';

const fees = parseTronChainFees({
  chainParameter: [
    { key: 'getTransactionFee', value: 1_000 },
    { key: 'getEnergyFee', value: 100 },
    { key: 'getCreateAccountFee', value: 100_000 },
    { key: 'getCreateNewAccountFeeInSystemContract', value: 1_000_000 },
    { key: 'getCreateNewAccountBandwidthRate', value: 2 },
  ],
});

const none = { freeBandwidth: 0n, stakedBandwidth: 0n, availableEnergy: 0n };

test.each([
  ['covered by the free bandwidth', { freeBandwidth: 268n }, {}, 0n],
  ['covered by neither pool alone', { freeBandwidth: 267n, stakedBandwidth: 267n }, {}, 268_000n],
  ['a new account, covered', { stakedBandwidth: 536n }, { activates: true }, 1_000_000n],
  [
    'a new account, one byte short',
    { freeBandwidth: 600n, stakedBandwidth: 535n },
    { activates: true },
    1_100_000n,
  ],
  [
    'a call with some energy left',
    { freeBandwidth: 600n, availableEnergy: 1_000n },
    { energy: 65_000n },
    6_400_000n,
  ],
  ['a call with enough energy', { stakedBandwidth: 268n, availableEnergy: 65_000n }, { energy: 65_000n }, 0n],
])('the fee of a transaction: %s', (_, resources, transaction, totalSun) => {
  const quote = quoteTronFee(fees, { ...none, ...resources }, { bandwidthBytes: 268, ...transaction });
  expect([quote.totalSun, quote.isFree]).toEqual([totalSun, totalSun === 0n]);
});

test('the fee limit is half as much again, within bounds', () => {
  const limits = [0n, 100_001n, 65_000_000n].map((energy) => tronFeeLimitSun(energy, fees));
  expect(limits).toEqual([10_000_000n, 15_000_150n, 100_000_000n]);
  expect(tronFeeLimitSun(65_000_000n, fees, 300_000_000n)).toBe(300_000_000n);
});

test.each([
  ['usually', {}, 70n],
  ['when the caller pays all', { userPercent: 100n }, 0n],
  ['when the maker calls', { originAddress: 'caller' }, 0n],
  ['when nobody knows the maker', { originAddress: '' }, 0n],
  ['up to a limit', { originEnergyLimit: 5n }, 5n],
])("what a contract's maker pays of 100 energy: %s", (_, terms, share) => {
  const usual = { originAddress: 'maker', userPercent: 30n, originEnergyLimit: 10_000_000n };
  const call = { available: 1_000n, caller: 'caller', total: 100n };
  expect(tronOriginEnergyShare({ ...usual, ...terms }, call)).toBe(share);
});

test('a chain that hides a price can not be used', () => {
  expect(() => parseTronChainFees({ chainParameter: [{ key: 'getTransactionFee', value: 1 }] })).toThrow(
    'chain parameter getEnergyFee missing',
  );
});
