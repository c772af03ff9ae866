import { expect, test } from 'vitest';
import { activityOf, ether, oneEther, startEthereumWorld, totalOf, usdt } from './testing/ethereum_world';

test('two wallets pay each other Ether and tokens', async () => {
  const world = await startEthereumWorld();
  const wallet = await world.walletWith({ wei: oneEther, dollars: 50_000_000n });
  const friend = await world.walletWith({}, '/support/wallet_2');
  const destination = await friend.getAddress();
  expect([await totalOf(wallet), await totalOf(wallet, usdt)]).toEqual([oneEther, 50_000_000n]);

  const { normal: feeRate } = await wallet.estimateFeeRates();
  const dollars = await wallet.buildRatePricedTransfer({
    amount: 20_000_000n,
    asset: usdt,
    destination,
    feeRate,
  });
  expect(await dollars.commit()).toBe(dollars.id);
  const pending = {
    amount: -20_000_000n,
    assetId: usdt.id,
    confirmations: 0,
    fee: dollars.fee,
    purpose: null,
  };
  expect((await activityOf(wallet))[0]).toEqual(pending);
  await world.mine(wallet, friend);
  const [paid] = await activityOf(wallet);
  expect(paid).toMatchObject({ ...pending, fee: expect.any(BigInt), confirmations: 1 });
  expect(await totalOf(friend, usdt)).toBe(20_000_000n);

  const sweep = await wallet.buildRatePricedTransfer({
    amount: 0n,
    asset: ether,
    destination,
    feeRate,
    sweep: true,
  });
  await sweep.commit();
  await world.mine(wallet, friend);
  expect(await totalOf(friend)).toBe(sweep.amount);
  expect(await activityOf(friend)).toHaveLength(2);
});
