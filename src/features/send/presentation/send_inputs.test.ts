import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { type CoinName, CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import type { UsdPrices } from '#/core/prices/price_service';
import { SolanaPaySendOptions } from '#/core/wallet/chain_send_options';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { newSend } from '../testing/new_send';
import type { SendBloc } from './send_bloc';
import {
  SendAliasRetried,
  SendAmountChanged,
  SendAssetSelected,
  SendDenominationChanged,
  SendDestinationChanged,
  SendEditRequested,
  type SendEvent,
  SendIncludeTransparentChanged,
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

  test('all there is stays all there is when money comes in and the price falls', async () => {
    const send = await openForm(bitcoin, { price: 50, unlocked: 2_00000000n });
    send.add(new SendDenominationChanged({ denomination: 'fiat' }));
    send.add(new SendMaxRequested());
    expect(send.state.amountInput).toBe('100.00');
    app.usdPrices.set(nativeAsset(bitcoin).id, 30);
    app.wallet.setBalance(3_00000000n);
    app.wallet.emit(SyncedSyncStatus.withNews);
    await pass();
    expect(send.state).toMatchObject({ amountInput: '90.00', parsedAmount: 3_00000000n });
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

  describe('that the user prefers', () => {
    /** The form is open, and nobody knows yet what they buy. */
    async function openBeforePrices(): Promise<{ send: SendBloc; answer: () => Promise<void> }> {
      app = newSend(bitcoin);
      await app.preferences.setString('send_amount_denomination_v1', 'fiat');
      app.wallet.setBalance(2_00000000n);
      app.wallet.emit(SyncedSyncStatus.instance);
      const prices = Promise.withResolvers<UsdPrices>();
      app.prices.usdPrices = () => prices.promise;
      const send = app.open();
      send.add(new SendStarted());
      await pass();
      return {
        send,
        answer: async () => {
          prices.resolve(new Map([[nativeAsset(bitcoin).id, 60_000]]));
          await pass();
        },
      };
    }

    test('are there once they have a price', async () => {
      const { send, answer } = await openBeforePrices();
      expect(send.state.amountDenomination).toBe('crypto');
      await answer();
      expect(send.state.amountDenomination).toBe('fiat');
      send.add(new SendAmountChanged({ amount: '30' }));
      expect(send.state.parsedAmount).toBe(50_000n);
    });

    test.each([
      ['what was typed', new SendAmountChanged({ amount: '0.5' }), '0.5', 50_000_000n],
      ['all there is', new SendMaxRequested(), '2', 200_000_000n],
    ])('leave %s in coins', async (_, event, amountInput, parsedAmount) => {
      const { send, answer } = await openBeforePrices();
      send.add(event);
      const meant = { amountDenomination: 'crypto', amountInput, parsedAmount };
      expect(send.state).toMatchObject(meant);
      await answer();
      expect(send.state).toMatchObject(meant);
    });

    test('are there from the start with a price that is known', async () => {
      app = newSend(bitcoin);
      await app.preferences.setString('send_amount_denomination_v1', 'fiat');
      app.prices.cachedUsdPrices = () => new Map([[nativeAsset(bitcoin).id, 60_000]]);
      app.prices.usdPrices = () => new Promise(() => {});
      const send = app.open();
      send.add(new SendStarted());
      await pass();
      expect(send.state.amountDenomination).toBe('fiat');
    });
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
    const answer = Promise.withResolvers<string>();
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

  test('that nobody could be asked about is looked up again, one that does not exist is not', async () => {
    const send = await openForm(zano);
    app.aliases.set('alice', new Error('offline'));
    type(send, '@alice');
    await pass(350);
    expect(send.state.aliasStatus).toBe('invalid');
    app.aliases.set('alice', sampleAddresses.zano);
    send.add(new SendAliasRetried());
    expect(send.state.aliasStatus).toBe('resolving');
    await pass(350);
    expect(send.state).toMatchObject({ aliasStatus: 'resolved', resolvedAliasAddress: sampleAddresses.zano });

    type(send, '@nobody');
    await pass(350);
    send.add(new SendAliasRetried());
    expect(send.state.aliasStatus).toBe('invalid');
  });

  test('that has another owner by the time of the review leads to that one', async () => {
    const send = await openForm(zano, { unlocked: 10n ** 13n });
    const [former, owner] = [sampleAddresses.zano, `${sampleAddresses.zano}2`];
    app.aliases.set('alice', former);
    send.add(new SendAssetSelected({ asset: nativeAsset(zano) }));
    send.add(new SendAmountChanged({ amount: '1' }));
    type(send, '@alice');
    await pass(350);
    const review = async (found: string | Error) => {
      app.aliases.set('alice', found);
      send.add(new SendReviewRequested());
      await pass();
      const { aliasStatus, request, status } = send.state;
      send.add(new SendEditRequested());
      return [status, aliasStatus, request?.destination];
    };
    expect(await review(owner)).toEqual(['review', 'resolved', owner]);
    expect(await review(new Error('offline'))).toEqual(['review', 'resolved', owner]);
    expect(await review('')).toEqual(['form', 'invalid', undefined]);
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
  [
    'ethereum',
    `ethereum:${recipient.ethereum}@137?value=1.5e18`,
    { requestNotice: 'unknownNetwork', amountInput: '7' },
  ],
  ['bitcoin', `ethereum:${recipient.ethereum}@137?value=1.5e18`, { requestNotice: 'unknownNetwork' }],
  ['ethereum', `bitcoin:${recipient.bitcoin}?amount=1`, { requestNotice: 'wrongNetwork', amountInput: '7' }],
  [
    'ethereum',
    `ethereum:${usdc}/transfer?address=${recipient.ethereum}&uint256=2500000`,
    { asset: usdcOnEthereum, amountInput: '2.5', destination: recipient.ethereum },
  ],
  [
    'ethereum',
    `ethereum:${recipient.ethereum}?contractAddress=${usdc}&value=2500000`,
    { asset: usdcOnEthereum, amountInput: '2.5' },
  ],
  // What is typed already would be paid in another asset.
  [
    'ethereum',
    `ethereum:${dai}/transfer?address=${recipient.ethereum}&uint256=2500000`,
    { requestNotice: 'unknownAsset', amountInput: '', destination: recipient.ethereum },
  ],
  // Ethereum has one of this name too.
  ['tron', `tron:${recipient.tron}?amount=3&asset=USDT`, { asset: usdtOnTron, amountInput: '3' }],
  ['tron', `tron:${recipient.tron}?amount=3&asset=XYZ`, { requestNotice: 'unknownAsset', amountInput: '' }],
  [
    'tron',
    `tron:${recipient.tron}?amount=3&token=${usdtOnTron.contract}`,
    { asset: usdtOnTron, amountInput: '3' },
  ],
  [
    'bitcoin',
    `bitcoin:${recipient.bitcoin}?amount=3&asset=USDT`,
    { requestNotice: 'unknownAsset', amountInput: '' },
  ],
  [
    'bitcoin',
    `bitcoin:${recipient.bitcoin}?amount=3&coin=BTC`,
    { asset: nativeAsset(bitcoin), amountInput: '3' },
  ],
  [
    'bitcoin',
    `bitcoin:${recipient.bitcoin}?amount=0,05`,
    { amountInput: '', destination: recipient.bitcoin },
  ],
  ['ethereum', `ethereum:${recipient.ethereum}?value=0x10`, { amountInput: '' }],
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

test('a token that somebody has sent is not taken for the one whose name it bears', async () => {
  app = newSend(tron);
  const fake = new Asset({ id: 'tron:TFake', ticker: 'USDT', name: 'Tether', decimals: 6, chain: 'tron' });
  app.wallet.setBalance(10n ** 12n, fake);
  app.wallet.emit(SyncedSyncStatus.instance);
  const send = app.open();
  send.add(new SendStarted());
  await pass();
  const request = parsePaymentRequest(`tron:${recipient.tron}?amount=3&token=USDT`);
  send.add(new SendPaymentRequestScanned({ request }));
  expect(send.state).toMatchObject({ asset: usdtOnTron, amountInput: '3' });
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
  scan('0.5');
  expect(send.state).toMatchObject({ amountInput: '0.5', amountDenomination: 'crypto' });
});

test('what a request has asked for is not paid to the payee of the next one', async () => {
  const send = await openForm(zcash);
  const scan = (query: string) =>
    send.add(
      new SendPaymentRequestScanned({ request: parsePaymentRequest(`zcash:${recipient.zcash}${query}`) }),
    );
  scan('?amount=5&memo=T3JkZXI');
  expect(send.state).toMatchObject({ amountInput: '5', memo: 'Order' });
  scan('');
  expect(send.state).toMatchObject({ amountInput: '', memo: '' });
  send.add(new SendAmountChanged({ amount: '7' }));
  send.add(new SendMemoChanged({ memo: 'Hi' }));
  scan('');
  expect(send.state).toMatchObject({ amountInput: '7', memo: 'Hi' });
});

test("a request's words go where the chain has room for them", async () => {
  const request = (coin: CoinType) =>
    parsePaymentRequest(`${coin.name}:${recipient[coin.name]}`).copyWith({ memo: ' for May ' });
  const onZano = await openForm(zano);
  onZano.add(new SendPaymentRequestScanned({ request: request(zano) }));
  expect(onZano.state).toMatchObject({ note: 'for May', shareNoteOnChain: true, onChainComment: 'for May' });
  onZano.add(new SendPaymentRequestScanned({ request: request(zano).copyWith({ memo: null }) }));
  expect(onZano.state).toMatchObject({ note: '', shareNoteOnChain: false });
  const onZcash = await openForm(zcash);
  onZcash.add(new SendPaymentRequestScanned({ request: request(zcash) }));
  expect(onZcash.state).toMatchObject({ memo: 'for May', note: '', onChainComment: 'for May' });
  const onTron = await openForm(tron);
  onTron.add(new SendPaymentRequestScanned({ request: request(tron) }));
  expect(onTron.state).toMatchObject({ memo: '', note: '', onChainComment: '' });
});

test('all there is of a Zcash wallet includes what is not shielded until the user refuses', async () => {
  const send = await openForm(zcash, { unlocked: 10n ** 8n });
  app.wallet.pools = new Map([
    ['orchard', 5n],
    ['transparent', 5n],
  ]);
  send.add(new SendDestinationChanged({ destination: sampleAddresses.zcash }));
  const review = async (...inputs: SendEvent[]) => {
    for (const input of [...inputs, new SendReviewRequested()]) {
      send.add(input);
    }
    await pass();
    return send.state.sourcePools;
  };
  expect(await review(new SendMaxRequested())).toEqual(['orchard', 'transparent']);
  send.add(new SendIncludeTransparentChanged({ isIncluded: false }));
  await pass();
  expect(send.state.sourcePools).toEqual(['orchard']);

  // For another amount they were never asked.
  await review(new SendMaxRequested());
  expect(await review(new SendAmountChanged({ amount: '0.5' }))).toEqual(['orchard']);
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
