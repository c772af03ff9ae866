/*
 * Tests what sets the Bitcoin wallet apart: its fee quotes and their limits, which coins it will
 * spend, the smallest amounts it sends and the addresses it takes. Apart from the table of fee
 * tiers, the tests run a wallet against a simulated chain and server.
 */
import { expect, test } from 'vitest';
import { InsufficientFundsException } from '../../error/transaction_errors';
import { NoSendOptions } from '../chain_send_options';
import { FeeRateEstimates } from '../fee_rate_estimates';
import { balanceOf, buildPayment, startChainWorld } from '../utxo/testing/chain_world';
import { sanitizedFeeTiers } from './sanitized_fee_tiers';

const rates = (slow: number, normal: number, fast: number) => new FeeRateEstimates({ slow, normal, fast });

// An unknown rate takes a neighbour's, and a faster tier caps the slower ones. Quotes of 3, 0 and
// 12 give 3, 12 and 12, while 30, 20 and 10 all come down to 10.
test.each([
  [rates(0, 0, 0), rates(1, 1, 1)],
  [rates(30, 20, 10), rates(10, 10, 10)],
  [rates(3, 0, 12), rates(3, 12, 12)],
  [rates(0, 5, 0), rates(5, 5, 5)],
  [rates(0.1, 0.2, 0.5), rates(1, 1, 1)],
  [rates(-1, 2.5, 4.5), rates(2.5, 2.5, 4.5)],
])('quotes never fall from slow to fast (%#)', (quoted, tiers) => {
  expect(sanitizedFeeTiers(quoted)).toEqual(tiers);
});

test('fees follow the server, but not into the absurd', async () => {
  const { server, walletWith } = await startChainWorld('bitcoin');
  const wallet = await walletWith();
  // The server's quotes are keyed by the number of blocks a payment may wait.
  const quote = (feeRates: Record<number, number>) => {
    server.feeRates = feeRates;
    return wallet.estimateFeeRates();
  };
  expect(await quote({ 2: 12.345, 6: 8, 24: 3 })).toEqual(rates(3, 8, 12.345));
  // 5,001 is above the highest quote believed, so it counts as unknown and the normal rate of 8
  // stands in for it.
  expect(await quote({ 2: 5_001, 6: 8, 24: 3 })).toEqual(rates(3, 8, 8));
  expect(await quote({})).toEqual(rates(1, 1, 1));
  await server.stop();
  // With the server gone, the fixed default comes back instead of an error.
  expect(await quote({})).toEqual(rates(4, 4, 4));
});

test('what others can still take back is neither spent nor called spendable', async () => {
  const world = await startChainWorld('bitcoin');
  const wallet = await world.walletWith(50_000n);
  world.chain.pay(await wallet.getAddress(), 30_000n);
  await wallet.syncNow();
  // The whole balance comes first, then the spendable part. The 30,000 are in no block yet, so
  // they count in the first alone.
  expect(await balanceOf(wallet)).toEqual([80_000n, 50_000n]);
  const address = await world.strangersAddress();
  // 60,000 is less than the whole balance but more than what may be spent.
  await expect(buildPayment(wallet, address, 60_000n)).rejects.toEqual(
    new InsufficientFundsException(
      'Insufficient funds for this amount plus the network fee (Not enough Bitcoin for this amount and its network fee)',
    ),
  );
  const sweep = await buildPayment(wallet, address, 'all');
  // Sending all takes the confirmed coin only, and the fee comes out of it.
  expect(sweep.amount + sweep.fee).toBe(50_000n);
});

test('two payments that are built at once keep their own fees', async () => {
  const world = await startChainWorld('bitcoin');
  const wallet = await world.walletWith(50_000n);
  const address = await world.strangersAddress();
  const built = await Promise.all(
    [3, 0.3, 20].map((feeRate) => buildPayment(wallet, address, 10_000n, { feeRate })),
  );
  // Each payment is 141 virtual bytes: 3 * 141 = 423 and 20 * 141 = 2,820. The rate of 0.3 is
  // raised to 1, which gives 141.
  expect(built.map(({ fee }) => fee)).toEqual([423n, 141n, 2_820n]);
});

// The minimum follows from the script's length. For the 22 bytes of the first address it is 3 *
// (67 + 1 + 22 + 8) = 294, and for the 25 of the last 3 * (148 + 1 + 25 + 8) = 546. The second row
// is the first address in capitals with blanks around it.
test.each([
  ['bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu', 294],
  [' BC1QCR8TE4KR609GCAWUTMRZA0J4XV80JY8Z306FYU ', 294],
  ['bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr', 330],
  ['37VucYSaXLCAsxYyAPfbSi9eh4iEcbShgf', 540],
  ['1LqBGSKuX5yYUonjxT5qGfpUsXKYYWeabA', 546],
])('less than it costs to make and spend an output is not sent to %s', async (address, minimum) => {
  const wallet = await (await startChainWorld('bitcoin')).walletWith(10_000n);
  expect(await wallet.validateAddress(address)).toBe(true);
  await expect(buildPayment(wallet, address, BigInt(minimum - 1))).rejects.toThrow(
    `Bitcoin cannot send less than ${minimum} sats to this address`,
  );
  // One satoshi less was refused above; the minimum itself must pass.
  const payment = await buildPayment(wallet, address, BigInt(minimum));
  expect(await payment.commit()).toBe(payment.id);
});

test('addresses of other chains and assets that are not its own are refused', async () => {
  const wallet = (await startChainWorld('bitcoin')).walletAt();
  // Nothing at all, two addresses of test networks, one of Bitcoin Cash, and a good address whose
  // last letter was changed, which breaks its checksum.
  for (const address of [
    '',
    'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx',
    'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn',
    'bitcoincash:qr6m7j9njldwwzlg9v7v53unlr4jkmx6eylep8ekg2',
    'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyv',
  ]) {
    expect(await wallet.validateAddress(address)).toBe(false);
  }
  const transfer = { amount: 1n, comment: '', destination: '', fee: 0n, options: NoSendOptions.instance };
  await expect(wallet.submitTransfer({ ...transfer, assetId: 'tron:native' })).rejects.toThrow(
    'BitcoinWallet cannot send tron:native',
  );
});
