import { expect, test } from 'vitest';
import { FeeRateEstimates } from '../fee_rate_estimates';
import { activityOf, balanceOf, buildPayment, startChainWorld } from '../utxo/testing/chain_world';

test('tokens are neither money nor spent with it', async () => {
  const world = await startChainWorld('bitcoinCash');
  const wallet = await world.walletWith(50_000n);
  const address = await wallet.getAddress();
  world.chain.pay(address, 1_000n, { amount: 7n, category: new Uint8Array(32).fill(5) });
  await wallet.syncNow();
  expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);
  expect(await activityOf(wallet)).toHaveLength(1);
  const sweep = await buildPayment(wallet, await world.strangersAddress(), 'all');
  expect(sweep.amount + sweep.fee).toBe(50_000n);
  expect(await sweep.commit()).toBe(sweep.id);
});

test.each([
  [0.5, 1],
  [1.2, 2],
  [10, 5],
])('a server that asks for %d gets %d a byte, whatever a sender says', async (relayFee, rate) => {
  const world = await startChainWorld('bitcoinCash');
  world.server.relayFee = relayFee;
  const wallet = await world.walletWith(50_000n);
  expect(await wallet.estimateFeeRates()).toEqual(
    new FeeRateEstimates({ slow: rate, normal: rate, fast: rate }),
  );
  const payment = await buildPayment(wallet, await world.strangersAddress(), 10_000n, { feeRate: 100 });
  expect(payment.fee).toBe(BigInt(225 * rate));
});

test('all kinds of its addresses are paid, and no others', async () => {
  const world = await startChainWorld('bitcoinCash');
  const wallet = await world.walletWith(50_000n);
  for (const address of [
    'QR6M7J9NJLDWWZLG9V7V53UNLR4JKMX6EYLEP8EKG2',
    'bitcoincash:zr6m7j9njldwwzlg9v7v53unlr4jkmx6eycnjehshe',
    'bitcoincash:ppawqn2h74a4t50phuza84kdp3794pq3ccvm92p8sh',
    'bitcoincash:rqv53dwyatxse2xh7nnlqhyr6ryjgfdtag38xjkhc5',
    'bitcoincash:pdzyg3zyg3zyg3zyg3zyg3zyg3zyg3zyg3zyg3zyg3zyg3zyg3zyg3jh2p5nn',
  ]) {
    const payment = await buildPayment(wallet, address, 1_000n);
    expect(await payment.commit()).toBe(payment.id);
  }
  for (const address of [
    '1LqBGSKuX5yYUonjxT5qGfpUsXKYYWeabA',
    'Qr6m7j9njldwwzlg9v7v53unlr4jkmx6eylep8ekg2',
  ]) {
    await expect(buildPayment(wallet, address, 1_000n)).rejects.toThrow('Not a Bitcoin Cash address');
  }
  await expect(buildPayment(wallet, await wallet.getAddress(), 545n)).rejects.toThrow(
    'Bitcoin Cash cannot send less than 546 satoshis',
  );
});
