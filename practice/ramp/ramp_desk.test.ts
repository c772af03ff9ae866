/*
 * Runs the app's ramp clients against a practice ramp, over the HTTP clients of a local host. Each
 * test starts with a new chain and a new ramp. An order takes three steps here: `proxy.createUrl`
 * opens a page, `agree` does what the person does on it, and `advance` moves the order on while
 * `orderOf` reads its state.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { IpObserverClient } from '#/features/ramp/data/ip_observer_client';
import { RampProxyClient, type RampUrlRequest } from '#/features/ramp/data/ramp_proxy_client';
import { RampConfig } from '#/features/ramp/domain/ramp_config';
import { RampOrder } from '#/features/ramp/domain/ramp_order';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { startLocalHost } from '../../host/testing/local_host';
import { LocalChain } from '../bitcoin/local_chain/local_chain';
import { unheldAddress } from '../swaps/unheld_address';
import { IpObserver } from './ip_observer';
import { rampChanges } from './ramp_changes';
import { startRamp } from './start_ramp';

let bitcoin: LocalChain;
let ramp: Awaited<ReturnType<typeof startRamp>>;
let proxy: RampProxyClient;
let observer: IpObserverClient;
beforeEach(async () => {
  bitcoin = new LocalChain();
  ramp = await startRamp({ bitcoin });
  const host = await startLocalHost();
  onTestFinished(() => host.stop());
  const clients = hostHttpClients((await host.connect()).services.http);
  proxy = new RampProxyClient(clients, ramp.swaps.url);
  observer = new IpObserverClient(clients, () => ramp.settings.RAMP_IP_OBSERVER_URL ?? '');
});

const newRequest = (changes: Partial<RampUrlRequest> = {}): RampUrlRequest => ({
  flow: 'buy',
  currencyCode: 'btc',
  walletAddress: unheldAddress('BTC'),
  fiat: 'eur',
  amount: '100',
  externalTransactionId: randomUUID(),
  ...changes,
});

const orderOf = async ({ externalTransactionId, flow }: RampUrlRequest) =>
  RampOrder.fromJson(await proxy.fetchOrder(externalTransactionId, flow));

/** A person does on the page what they came for. */
const agree = (isPaid: boolean) => {
  const page = ramp.swaps.ramp.latestPage ?? expect.fail();
  return new URL(ramp.swaps.ramp.agree(page, { isPaid })).searchParams;
};

/**
 * The orders move first and the block comes after, so `swaps.advance` meets that block only in the
 * next round.
 */
async function advance() {
  await ramp.swaps.advance();
  bitcoin.mine();
}

test('bought bitcoins arrive, and order and chain name the same amount', async () => {
  const request = newRequest();
  await proxy.createUrl(request);
  await expect(orderOf(request)).rejects.toMatchObject({ statusCode: 404 });
  agree(false);
  expect(await orderOf(request)).toMatchObject({ state: 'awaitingPayment' });
  // The second call finds the order of the first and adds only the deposit to it.
  agree(true);
  // Three steps, from "confirming" to "sending", all read as "processing", so the order needs four
  // rounds to complete.
  for (const state of ['processing', 'processing', 'processing', 'completed']) {
    await advance();
    expect((await orderOf(request)).state).toBe(state);
  }
  const { cryptoAmount, cryptoTransactionId: txId, fiatAmount } = await orderOf(request);
  // The chain counts in atomic units with 8 decimals: 110,000 of them are the 0.0011 that the
  // order names.
  expect([`${cryptoAmount}`, `${fiatAmount}`]).toEqual(['0.0011', '100']);
  expect(await bitcoin.received(request.walletAddress)).toMatchObject([{ txId, amount: 110_000n }]);
});

test('the deposit of a sale is seen, and a price can be offered anew', async () => {
  const request = newRequest({ flow: 'sell', amount: '0.01' });
  await proxy.createUrl(request);
  const back = agree(false);
  const { deposit } = await orderOf(request);
  expect(back.get('depositWalletAddress')).toBe(deposit?.address);
  const depositHash = bitcoin.pay(deposit?.address ?? '', 1_000_000n);
  // The new price touches only an order that is "processing", so this one has to stick there while
  // the change is on.
  ramp.swaps.fate = 'sticks';
  ramp.swaps.changes = rampChanges.newPrice;
  await advance();
  await advance();
  expect(await orderOf(request)).toMatchObject({ state: 'requoteRequired', depositHash });
  ramp.swaps.fate = null;
  ramp.swaps.changes = {};
  await advance();
  await advance();
  await advance();
  // With the change gone the old price is back: at the rate of the purchase above, 100 / 0.0011 *
  // 0.01 gives 909.09, and not the 863.64 that 95 percent of it would be.
  expect(await orderOf(request)).toMatchObject({ state: 'completed', fiatAmount: { text: '909.09' } });
});

// Each row spoils one field and leaves the others right, so the code in the answer shows which
// check of the desk refused. An amount of 1 is far below the least, which is 20 dollars.
test.each([
  ['unsupported_asset', { currencyCode: 'doge' }],
  ['invalid_address', { walletAddress: unheldAddress('ETH') }],
  ['invalid_amount', { amount: '1' }],
])('it refuses what it can not do: %s', async (code, changes) => {
  await expect(proxy.createUrl(newRequest(changes))).rejects.toMatchObject({ statusCode: 400, code });
});

test('it offers each asset with limits that it keeps itself', async () => {
  const { assets } = RampConfig.fromJson(await proxy.fetchConfig('chf'));
  expect(assets.size).toBe(7);
  for (const [currencyCode, { buy, sell }] of assets) {
    const network = { btc: 'BTC', trx: 'TRX', usdt_trx: 'TRX', bch: 'BCH' }[currencyCode] ?? 'ETH';
    const common = { currencyCode, fiat: 'chf', walletAddress: unheldAddress(network) };
    // Both ends of a range must pass, though they were rounded on the way from dollars.
    for (const amount of [buy?.minFiat, buy?.maxFiat]) {
      await proxy.createUrl(newRequest({ ...common, amount: `${amount}` }));
    }
    for (const amount of [sell?.min, sell?.max]) {
      await proxy.createUrl(newRequest({ ...common, flow: 'sell', amount: `${amount}` }));
    }
  }
});

test.skipIf(!IpObserver.canListen)('the proxy knows what the observer has signed', async () => {
  const ipAttestation = (await observer.attest()) ?? expect.fail();
  expect(ipAttestation.ip).toBe('::1');
  await proxy.createUrl(newRequest({ ipAttestation }));
  // The signature still belongs to `::1`, so the proxy computes another one for this address.
  const forged = newRequest({ ipAttestation: { ...ipAttestation, ip: '2001:db8::1' } });
  await expect(proxy.createUrl(forged)).rejects.toMatchObject({ code: 'invalid_request' });
});
