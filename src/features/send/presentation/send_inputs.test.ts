import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { type CoinName, CoinType } from '#/core/coins/coin_type';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { SolanaPaySendOptions } from '#/core/wallet/chain_send_options';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { sampleAddresses } from '#/features/contacts/testing/sample_contacts';
import { deferred } from '#/toolkit/deferred';
import { newSend } from '../testing/new_send';
import type { SendBloc } from './send_bloc';
import {
  SendAmountChanged,
  SendAssetSelected,
  SendDenominationChanged,
  SendDestinationChanged,
  SendMaxRequested,
  SendMemoChanged,
  SendPaymentRequestScanned,
  SendRequestNoticeShown,
  SendReviewRequested,
  SendStarted,
} from './send_event';
import type { SendState } from './send_state';

const { zano, bitcoin, ethereum, zcash, tron, bitcoinCash } = CoinType;
const { tdUsd, usdtOnTron, usdcOnEthereum, usdcOnSolana } = VerifiedAssets;

let app: ReturnType<typeof newSend>;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

async function openForm(coin: CoinType, { price = 0, unlocked = 0n } = {}): Promise<SendBloc> {
  app = newSend(coin);
  app.wallet.setBalance(unlocked);
  app.wallet.emit(SyncedSyncStatus.instance);
  if (price > 0) {
    app.usdPrices.set(nativeAsset(coin).id, price);
  }
  const send = app.open();
  send.add(new SendStarted());
  await pass();
  return send;
}

describe('dollars', () => {
  test.each([
    ['0.12345678 BTC, a cent more than there is', 12_345_678n, 64_123.45],
    ['a price with noise', 333_333_333n, 0.1],
    ['a coin worth next to nothing', 99_999_999_999n, 0.000_123],
  ])('all there is stays affordable in the other unit: %s', async (_, unlocked, price) => {
    const send = await openForm(bitcoin, { price, unlocked });
    send.add(new SendMaxRequested());
    for (const denomination of ['fiat', 'crypto', 'fiat'] as const) {
      send.add(new SendDenominationChanged({ denomination }));
      expect(send.state.validateAmount()).toBeNull();
    }
    send.add(new SendMaxRequested());
    expect(send.state.validateAmount()).toBeNull();
    expect(app.preferences.getString('send_amount_denomination_v1')).toBe('fiat');
  });

  test('the nearest cent is shown, and the unit is remembered', async () => {
    const send = await openForm(bitcoin, { price: 1.234, unlocked: 100_00000000n });
    send.add(new SendAmountChanged({ amount: '10.005' }));
    send.add(new SendDenominationChanged({ denomination: 'fiat' }));
    expect(send.state).toMatchObject({ amountInput: '12.35', amountDenomination: 'fiat' });
    const next = app.open();
    next.add(new SendStarted());
    await pass();
    expect(next.state.amountDenomination).toBe('fiat');
  });

  test('never become as many coins', async () => {
    const send = await openForm(ethereum, { price: 3000, unlocked: 10n ** 18n });
    send.add(new SendDenominationChanged({ denomination: 'fiat' }));
    send.add(new SendAmountChanged({ amount: '50' }));
    send.add(new SendAssetSelected({ asset: usdcOnEthereum }));
    expect(send.state).toMatchObject({ amountInput: '', amountDenomination: 'crypto' });

    const onZano = await openForm(zano, { price: 10 });
    onZano.add(new SendAssetSelected({ asset: nativeAsset(zano) }));
    onZano.add(new SendDenominationChanged({ denomination: 'fiat' }));
    onZano.add(new SendAmountChanged({ amount: '50' }));
    onZano.add(new SendAssetSelected({ asset: tdUsd }));
    expect(onZano.state).toMatchObject({ amountInput: '50', amountDenomination: 'crypto' });
  });

  test('without a price there are none', async () => {
    const send = await openForm(bitcoin, { unlocked: 1n });
    send.add(new SendDenominationChanged({ denomination: 'fiat' }));
    expect(send.state.amountDenomination).toBe('crypto');
  });
});

describe('an alias', () => {
  const type = (send: SendBloc, destination: string) => send.add(new SendDestinationChanged({ destination }));

  test('is looked up once the typing pauses, and then known', async () => {
    const send = await openForm(zano);
    app.aliases.set('alice', sampleAddresses.zano);
    type(send, '@alic');
    await pass(349);
    type(send, '@Alice ');
    expect(send.state).toMatchObject({ aliasStatus: 'resolving', aliasMessage: 'Resolving @alice…' });
    await pass(350);
    const { zano: address } = sampleAddresses;
    const resolved = {
      destination: '@Alice ',
      aliasStatus: 'resolved',
      aliasMessage: `@alice → ${address.slice(0, 6)}…${address.slice(-4)}`,
      resolvedAliasName: 'alice',
      resolvedAliasAddress: address,
    };
    expect(send.state).toMatchObject(resolved);
    type(send, sampleAddresses.zano);
    expect(send.state).toMatchObject({ aliasStatus: 'idle', resolvedAliasName: null });
    type(send, '@Alice ');
    expect(send.state).toMatchObject(resolved);
  });

  test('that came too late changes nothing', async () => {
    const send = await openForm(zano);
    app.aliases.set('alice', sampleAddresses.zano);
    const answer = deferred<string>();
    app.aliases.set('bob', answer.promise);
    type(send, '@alice');
    await pass(100);
    type(send, '@bob');
    await pass(400);
    type(send, 'Zx');
    answer.resolve(sampleAddresses.zano);
    await pass(1000);
    expect(send.state).toMatchObject({ destination: 'Zx', aliasStatus: 'idle', resolvedAliasName: null });
  });

  test.each([
    ['@', 'Enter an alias after @.'],
    ['@a_b', 'Use lowercase a-z and 0-9 only.'],
    ['@nobody', 'Alias not found'],
    ['@broken', 'Could not reach the network.'],
  ])('%s: %s', async (text, aliasMessage) => {
    const send = await openForm(zano);
    app.aliases.set('broken', new Error('thrown'));
    type(send, text);
    await pass(350);
    expect(send.state).toMatchObject({ aliasStatus: 'invalid', aliasMessage, resolvedAliasAddress: null });
  });
});

const dai = `0x${'a1'.repeat(20)}`;
const usdc = usdcOnEthereum.contract;
const recipient = sampleAddresses;

test.each<[coin: CoinName, link: string, filled: Partial<SendState>]>([
  // Of the chain's own coin, whatever was chosen before.
  ['zano', `zano:${recipient.zano}?amount=2`, { asset: nativeAsset(zano), amountInput: '2' }],
  ['zano', `zano:${recipient.zano}?amount=2&asset_id=${tdUsd.id}`, { asset: tdUsd, amountInput: '2' }],
  ['zano', `zano:${recipient.zano}?comment=hi`, { asset: tdUsd, amountInput: '7' }],
  ['ethereum', `ethereum:${recipient.ethereum}@1?value=1.5e18`, { amountInput: '1.5' }],
  ['ethereum', `ethereum:${recipient.ethereum}@137?value=1.5e18`, { requestNotice: 'wrongNetwork' }],
  ['ethereum', `bitcoin:${recipient.bitcoin}?amount=1`, { requestNotice: 'wrongNetwork', amountInput: '7' }],
  [
    'ethereum',
    `ethereum:${usdc}/transfer?address=${recipient.ethereum}&uint256=2500000`,
    { asset: usdcOnEthereum, amountInput: '2.5', destination: recipient.ethereum },
  ],
  // Nobody knows how many decimals it has.
  [
    'ethereum',
    `ethereum:${dai}/transfer?address=${recipient.ethereum}&uint256=2500000`,
    { requestNotice: 'unknownAsset', amountInput: '7', destination: recipient.ethereum },
  ],
  // Ethereum has one of this name too.
  ['tron', `tron:${recipient.tron}?amount=3&asset=USDT`, { asset: usdtOnTron, amountInput: '3' }],
  ['tron', `tron:${recipient.tron}?amount=3&asset=XYZ`, { requestNotice: 'unknownAsset', amountInput: '3' }],
  [
    'bitcoin',
    `bitcoin:${recipient.bitcoin}?amount=0,05`,
    { amountInput: '7', destination: recipient.bitcoin },
  ],
  ['bitcoin', `bitcoin:${recipient.bitcoin}?amount=0.123456789`, { amountInput: '0.12345678' }],
  [
    'solana',
    `solana:${recipient.solana}?amount=1&spl-token=${usdcOnSolana.contract}&memo=order&reference=${recipient.solana}`,
    {
      asset: usdcOnSolana,
      amountInput: '1',
      memo: '',
      payRequest: {
        address: recipient.solana,
        options: new SolanaPaySendOptions([recipient.solana], 'order'),
      },
    },
  ],
])('%s: what a request asks for is filled in, and nothing wrong (%s)', async (name, link, filled) => {
  const coin = CoinType.values.find((coin) => coin.name === name) ?? zano;
  const send = await openForm(coin);
  send.add(new SendAmountChanged({ amount: '7' }));
  const request = parsePaymentRequest(link);
  send.add(new SendPaymentRequestScanned({ request }));
  await pass();
  expect(send.state).toMatchObject({ amountDenomination: 'crypto', requestNotice: null, ...filled });
  send.add(new SendRequestNoticeShown());
  expect(send.state.requestNotice).toBeNull();
});

test('a request for coins ends an amount in dollars', async () => {
  const send = await openForm(bitcoin, { price: 60_000, unlocked: 10n ** 8n });
  send.add(new SendDenominationChanged({ denomination: 'fiat' }));
  send.add(new SendAmountChanged({ amount: '50' }));
  const scan = (amount: string) =>
    send.add(
      new SendPaymentRequestScanned({
        request: parsePaymentRequest(`bitcoin:${recipient.bitcoin}?amount=${amount}`),
      }),
    );
  scan('rubbish');
  expect(send.state).toMatchObject({ amountInput: '50', amountDenomination: 'fiat' });
  scan('0.5');
  expect(send.state).toMatchObject({ amountInput: '0.5', amountDenomination: 'crypto' });
});

test("a request's words go where the chain has room for them", async () => {
  const request = (coin: CoinType) =>
    parsePaymentRequest(`${coin.name}:${recipient[coin.name]}`).copyWith({ memo: ' for May ' });
  const onZano = await openForm(zano);
  onZano.add(new SendPaymentRequestScanned({ request: request(zano) }));
  expect(onZano.state).toMatchObject({ note: 'for May', shareNoteOnChain: true, onChainComment: 'for May' });
  const onZcash = await openForm(zcash);
  onZcash.add(new SendPaymentRequestScanned({ request: request(zcash) }));
  expect(onZcash.state).toMatchObject({ memo: 'for May', note: '', onChainComment: 'for May' });
  const onTron = await openForm(tron);
  onTron.add(new SendPaymentRequestScanned({ request: request(tron) }));
  expect(onTron.state).toMatchObject({ memo: '', note: '', onChainComment: '' });
});

test('a memo takes no more than a transfer can carry, and none goes to a transparent address', async () => {
  const send = await openForm(zcash);
  send.add(new SendMemoChanged({ memo: 'é'.repeat(256) }));
  send.add(new SendMemoChanged({ memo: `${'é'.repeat(256)}!` }));
  expect(send.state.memo).toBe('é'.repeat(256));
  send.add(new SendDestinationChanged({ destination: `t1${'a'.repeat(33)}` }));
  expect(send.state.onChainComment).toBe('');
});

test.each<[coin: CoinName, destination: string, changes: Partial<SendState>]>([
  ['bitcoin', 'invalid', { addressError: 'invalid' }],
  ['bitcoin', '  ', { addressError: 'empty' }],
  ['bitcoinCash', '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', { addressError: 'legacyAddress' }],
  ['zano', '@nobody', { aliasStatus: 'invalid' }],
])('%s: there is no review for "%s"', async (name, destination, changes) => {
  const coin = CoinType.values.find((coin) => coin.name === name) ?? zano;
  const send = await openForm(coin, { unlocked: 10n ** 14n });
  send.add(new SendAssetSelected({ asset: nativeAsset(coin) }));
  send.add(new SendAmountChanged({ amount: '0.1' }));
  send.add(new SendDestinationChanged({ destination }));
  send.add(new SendReviewRequested());
  await pass();
  expect(send.state).toMatchObject({ status: 'form', ...changes });
});

test('an address of Bitcoin Cash is kept in its one form', async () => {
  const send = await openForm(bitcoinCash);
  const body = sampleAddresses.bitcoinCash.replace('bitcoincash:', '');
  send.add(new SendDestinationChanged({ destination: body.toUpperCase() }));
  expect(send.state.destination).toBe(`bitcoincash:${body}`);
});
