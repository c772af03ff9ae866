/*
 * Drives the app's own swap repository over HTTP against a practice server, with local Bitcoin and
 * Ethereum chains behind it. A test places an order, pays its deposit address and moves server and
 * chains on step by step, then compares what the repository reports with what the chains received.
 * Fates, faults and lies set on the server make orders go wrong in chosen ways. Server, chains and
 * repository are new for each test, so none of these settings carry over.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { ProviderSwapRepositoryImpl } from '#/features/swap/data/proxy/provider_swap_repository_impl';
import { SwapApiEndpoint } from '#/features/swap/data/proxy/swap_api_endpoint';
import { SwapProxyClient } from '#/features/swap/data/proxy/swap_proxy_client';
import type { NewProviderOrder } from '#/features/swap/domain/provider_swap_repository';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { startLocalHost } from '../../host/testing/local_host';
import { LocalChain } from '../bitcoin/local_chain/local_chain';
import { startEthereum } from '../ethereum/start_ethereum';
import { startSwaps } from './start_swaps';
import type { SwapServer } from './swap_server';
import { unheldAddress } from './unheld_address';

const pair = { from: knownAsset('BTC:BTC'), to: knownAsset('ETH:ETH') };
/**
 * 0.01 bitcoin, in its smallest units.
 */
const bitcoins = 1_000_000n;

let bitcoin: LocalChain;
let ethereum: Awaited<ReturnType<typeof startEthereum>>['chain'];
let swaps: SwapServer;
let repository: ProviderSwapRepositoryImpl;
let payee: string;
let payer: string;
beforeEach(async () => {
  bitcoin = new LocalChain();
  ({ chain: ethereum } = await startEthereum());
  ({ swaps } = await startSwaps({ bitcoin, ethereum }));
  const host = await startLocalHost();
  onTestFinished(() => host.stop());
  const { http } = (await host.connect()).services;
  let now = 0;
  // Each reading of the elapsed time moves the clock on by a minute, so nothing has to wait for
  // real time to pass.
  const clock = { now: () => now, elapsed: () => (now += 60_000) };
  const client = new SwapProxyClient(hostHttpClients(http), swaps.url, new SwapApiEndpoint(swaps.url));
  repository = new ProviderSwapRepositoryImpl(client, clock);
  payee = unheldAddress('ETH');
  payer = unheldAddress('BTC');
});

// Near misses of real paths: a missing prefix or a slash too many must not find a handler.
test.each(['/no/such/place/quotes', '/swap/quotes', '/desktop/swap/quotes/', '/desktop/currencies'])(
  'nobody answers at %s',
  async (path) => {
    expect((await fetch(`${swaps.url}${path}`)).status).toBe(404);
  },
);

/** At the provider that takes a refund address. */
async function order(changes: Partial<NewProviderOrder> = {}) {
  // The changes come last, so that they win over the defaults.
  const created = await repository.createOrder({
    ...pair,
    provider: 'practice-steady',
    amount: bitcoins,
    rateType: 'fixed',
    withdrawalAddress: payee,
    refundAddress: payer,
    ...changes,
  });
  return created.ok ? created.value : expect.fail(`${created.failure}`);
}

async function statusOf(id: string) {
  const status = await repository.getOrderStatus({ ...pair, provider: 'practice-steady', id });
  return status.ok ? status.value : expect.fail(`${status.failure}`);
}

/** The order's coins are on their way, and then in a block. */
async function deposit(address: string, amount = bitcoins) {
  // The server first meets the payment outside a block. The block comes after that, and the server
  // learns of it at its next advance, so the order is still confirming when this returns.
  const txId = bitcoin.pay(address, amount);
  await swaps.advance();
  bitcoin.mine();
  return txId;
}

async function finish() {
  // Each round lets the server act first and then puts what it sent on Ethereum into a block.
  for (let step = 0; step < 3; step += 1) {
    await swaps.advance();
    await ethereum.mine();
  }
}

const paidIn = async (chain: typeof ethereum | LocalChain, address: string) =>
  (await chain.received(address)).map(({ amount, txId }) => [txId, amount] as const);

test('bitcoins become ether: quotes, order and both chains name the same amounts', async () => {
  // The third provider has no fixed rate and must say so instead of naming a price.
  const quotes = await repository.getQuotes({ ...pair, amount: bitcoins, rateType: 'fixed' });
  expect(quotes).toMatchObject({
    value: [
      { provider: 'practice-steady', amountTo: 247_750_000_000_000_000n, requiresRefundAddress: true },
      { provider: 'practice-hurried', amountTo: 245_000_000_000_000_000n },
      { provider: 'practice-thrifty', ok: false, unsupportedRateType: 'fixed' },
    ],
  });
  const { amount, amountTo, depositAddress, id } = await order();
  expect([amount, amountTo]).toEqual([bitcoins, 247_750_000_000_000_000n]);

  const depositHash = await deposit(depositAddress);
  expect(await statusOf(id)).toMatchObject({ status: 'confirming', depositHash });
  // The deposit is in a block by now, so one advance takes the order from confirming to
  // exchanging.
  await swaps.advance();
  expect(await statusOf(id)).toMatchObject({ status: 'exchanging', payoutHash: '' });
  await finish();
  const { payoutHash, status } = await statusOf(id);
  // One payment and no more, with the hash that the status names and the amount that the quote
  // promised.
  expect([status, await paidIn(ethereum, payee)]).toEqual(['success', [[payoutHash, amountTo]]]);
});

test('what is to arrive costs what the quote says', async () => {
  const amountTo = 250_000_000_000_000_000n;
  const quotes = await repository.getReceiveQuotes({ ...pair, amountTo, rateType: 'fixed' });
  const [{ amountFrom } = expect.fail()] = quotes.ok ? quotes.value : [];
  // 1000000 units buy 0.24775 ether, so 0.25 ether cost 1000000 * 0.25 / 0.24775 = 1009081.7,
  // rounded up so that the amount is covered.
  expect(amountFrom).toBe(1_009_082n);
  const { amount, depositAddress } = await order({ amountTo });
  expect(amount).toBe(amountFrom);
  await deposit(depositAddress, amountFrom ?? 0n);
  await finish();
  expect(await paidIn(ethereum, payee)).toEqual([[expect.any(String), amountTo]]);
});

// paysShort sends nine tenths of 0.24775 ether and still reports success, as does paysNothing, so
// the status alone does not show what arrived. A refund returns the whole deposit.
test.each([
  { fate: 'refunds', status: 'refunded', out: 0n, back: bitcoins },
  { fate: 'paysShort', status: 'success', out: 222_975_000_000_000_000n, back: 0n },
  { fate: 'sticks', status: 'exchanging', out: 0n, back: 0n },
  { fate: 'paysNothing', status: 'success', out: 0n, back: 0n },
] as const)('an order that goes wrong: $fate', async ({ back, fate, out, status }) => {
  const { depositAddress, id } = await order();
  // Set after the order is made, so the order itself is an ordinary one and goes wrong on its way.
  swaps.fate = fate;
  await deposit(depositAddress);
  await finish();
  expect((await statusOf(id)).status).toBe(status);
  // Adds up all payments to an address, so a second one would show as well, and none gives zero.
  const sum = async (chain: typeof ethereum | LocalChain, address: string) =>
    (await paidIn(chain, address)).reduce((total, [, amount]) => total + amount, 0n);
  expect([await sum(ethereum, payee), await sum(bitcoin, payer)]).toEqual([out, back]);
});

test('what comes after the order has expired is sent back', async () => {
  const { depositAddress, id } = await order();
  // The order has to expire before the deposit is made, hence the advance in between.
  swaps.fate = 'expires';
  await swaps.advance();
  expect((await statusOf(id)).status).toBe('expired');
  await deposit(depositAddress);
  await finish();
  const { payoutHash, status } = await statusOf(id);
  expect(status).toBe('refunded');
  // For a refund, the payout hash names the transaction that went back to the payer on Bitcoin.
  expect([await paidIn(bitcoin, payer), await paidIn(ethereum, payee)]).toEqual([
    [[payoutHash, bitcoins]],
    [],
  ]);
});

test('an order is there when its answer gets lost, and may ask for more than was quoted', async () => {
  // The fate changes what an order asks for, so it must be set before the order is made.
  swaps.fate = 'asksMore';
  swaps.faults = { create: { losesAnswer: true } };
  await expect(order()).rejects.toThrow();
  // Read from the server, since the client never got an answer. The order asks for 1050000 instead
  // of 1000000, a twentieth more.
  expect(swaps.latestOrder?.terms.amount).toBe((bitcoins * 21n) / 20n);
});

test('lies about an order: another one, a status that goes back, odd numbers, endless texts', async () => {
  const { depositAddress, id } = await order();
  await deposit(depositAddress);
  // Returns failures as they are, where statusOf would end the test.
  const ask = () => repository.getOrderStatus({ ...pair, provider: 'practice-steady', id });
  swaps.lie = 'another';
  expect(await ask()).toMatchObject({
    failure: { message: 'The swap service answered about another order' },
  });
  swaps.lie = 'numbers';
  expect(await ask()).toMatchObject({ ok: false });
  swaps.lie = 'texts';
  expect(await ask()).toMatchObject({ ok: false });
  swaps.lie = 'back';
  // Under this lie one of two answers falls back to waiting. The set leaves open which of them it
  // is.
  const told = [await statusOf(id), await statusOf(id)].map(({ status }) => status);
  expect(new Set(told)).toEqual(new Set(['confirming', 'waiting']));
});
