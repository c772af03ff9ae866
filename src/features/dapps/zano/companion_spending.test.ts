/*
 * Follows requests that spend or sign from the page, past the person's answer, to the wallet. Most
 * tests compare what the sheet said (`asked`), what reached the wallet (`app.orders()`) and what
 * page and person heard afterwards (the answer and `app.told`). `app` and `page` are made anew for
 * each test, and the site is trusted before its page opens. Tests about timing hold a wallet call
 * or a price open, change something meanwhile, and then let it go.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AliasCost } from '#/core/aliases/alias_service';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { CoinType } from '#/core/coins/coin_type';
import { RpcException } from '#/core/error/exceptions';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  BroadcastUncertainFailure,
  InsufficientFundsException,
  TransactionException,
} from '#/core/error/transaction_errors';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { newCompanion } from '../testing/new_companion';
import { newStopwatch } from '../testing/new_stopwatch';
import { signInMessage } from '../testing/sign_in_message';

let app: ReturnType<typeof newCompanion>;
/**
 * Not constant within a test: one opens another site and assigns its page here, and `approve` then
 * asks through that one.
 */
let page: ReturnType<typeof app.openPage>;

beforeEach(async () => {
  app = newCompanion();
  await app.trust();
  page = app.openPage();
});

/** The person says yes to whatever is asked. */
async function approve(method: string, params: object) {
  // Not awaited yet, since the answer comes only after the person's. The count is taken right
  // after the call and relies on the sheet coming later; a request that is refused without a sheet
  // makes the wait below fail.
  const answer = page.request(method, params);
  const count = app.asked.length;
  await vi.waitFor(() => expect(app.asked.length).toBeGreaterThan(count));
  app.answer(true);
  return answer;
}
/**
 * An access request has no `spending` and shows up as null, so it can't hide among the sheets.
 */
const asked = () => app.asked.map((request) => ('spending' in request ? request.spending : null));
/**
 * An id of 64 hex digits that the node doesn't know until a test adds it to `app.node.assets`.
 */
const unknownId = '8c'.repeat(32);
const zano = (amount: string) => ({ amount, ticker: 'ZANO', unverifiedId: null });
/**
 * Taken from the failure class itself, so the tests hold to the very sentence that people read.
 */
const mayHaveLeft = new BroadcastUncertainFailure('').localizedMessage();
const payment = { destination: 'Zx1', amount: '1.5' };
const gateway = `gwZ${'1'.repeat(54)}`;

test('what leaves is what the sheet names', async () => {
  const answer = await approve('TRANSFER', { ...payment, comment: 'thanks' });
  expect(answer).toEqual({ data: { id: '0', jsonrpc: '2.0', result: { tx_hash: 'paid' } } });
  expect(asked()).toEqual([
    {
      kind: 'transfer',
      destinations: [{ address: 'Zx1', amount: zano('1.5'), isGateway: false }],
      total: null,
      fee: zano('0.01'),
      comment: 'thanks',
    },
  ]);
  // ZANO has 12 decimals: 1.5 becomes 1,500,000,000,000 units, and the fee of 0.01 becomes
  // 10,000,000,000.
  const destinations = [{ address: 'Zx1', amount: 1_500_000_000_000n, asset_id: zanoAssetId }];
  expect(app.orders()).toEqual([
    ['transfer', { destinations, fee: 10_000_000_000n, mixin: 15, comment: 'thanks' }],
  ]);
  expect(app.sounds).toEqual(['sent']);
});

test('who pays a page that says it has got nothing reads that they have approved about the same before', async () => {
  const to = (address: string, amount: string) => ({ address, amount });
  // The first three pay Zx1 alone. The later ones mix payees and amounts, to show which part of an
  // order is compared with earlier ones.
  const orders = [
    ...[payment, { ...payment, amount: '1.6' }, { ...payment, amount: '3' }],
    ...[
      [to('Zx2', '0.001'), to('Zx1', '3')],
      [to('Zx1', '1.5'), to('Zx1', '1.5')],
      // Another payee of the same site, a small fee for it, and one of two who were paid together.
      [to('Zx3', '3')],
      [to('Zx2', '0.001'), to('Zx1', '12'), to('Zx3', '20')],
      [to('Zx3', '12')],
    ].map((destinations) => ({ destinations })),
  ];
  const passTime = newStopwatch();
  for (const order of orders) {
    await approve('TRANSFER', order);
    passTime();
  }
  // Whoever has two proposals can take both.
  const swap = { currentAssetID: zanoAssetId, currentAssetAmount: '1', destinationAssetID: zanoAssetId };
  // Both swaps give 1 ZANO and differ only in what they ask for, which is enough to mark the
  // second.
  for (const destinationAssetAmount of ['2', '3']) {
    await approve('IONIC_SWAP', { ...swap, destinationAssetAmount, destinationAddress: '' });
  }
  const isRepeated = app.asked.map((request) => 'spending' in request && request.isRepeated);
  // In order: 1.5 is new, 1.6 is close to it, 3 is new. Then 3 beside a small fee, twice 1.5 to
  // one address, and 3 to another payee are all repeats. The order with 12 and 20 is new although
  // its fee of 0.001 was paid before, and 12 alone repeats a part of it. The first swap is new,
  // the second is not.
  expect(isRepeated).toEqual([false, true, false, true, true, true, false, true, false, true]);
});

test('so does who burns it, or pays another order of the same shop on another site', async () => {
  const passTime = newStopwatch();
  const burn = { assetId: zanoAssetId, burnAmount: '2' };
  // Two addresses that share their first 92 characters and differ in the last 16, like two orders
  // of one shop.
  const [first, second] = ['11', '22'].map((order) => `iZ${'7'.repeat(90)}${order.repeat(8)}`);
  for (const [method, params] of [
    ['BURN_ASSET', { ...burn, serviceEntries: [{ body: '1' }] }],
    ['BURN_ASSET', { ...burn, serviceEntries: [{ body: '2' }] }],
    ['BURN_ASSET', { ...burn, burnAmount: '9', pointTxToAddress: 'Zx1', nativeAmount: '1.5' }],
    ['TRANSFER', payment],
    ['TRANSFER', { destination: first, amount: '7' }],
  ] as const) {
    await approve(method, params);
    passTime();
  }
  await app.trust('https://pay.example');
  // From here `approve` asks through the page of the other site, while `app.asked` goes on
  // collecting for both.
  page = app.openPage('https://pay.example');
  await approve('TRANSFER', { destination: second, amount: '7' });
  await approve('TRANSFER', { destination: 'Zx2', amount: '7' });
  const isRepeated = app.asked.map((request) => 'spending' in request && request.isRepeated);
  // Other service entries don't make the second burn a new one. The third is new, but the 1.5 it
  // pays along with the burn makes the plain transfer after it a repeat. On the second site, 7 is
  // a repeat for the sister address, and then also for Zx2.
  expect(isRepeated).toEqual([false, true, false, true, false, true, true]);
});

test('a large payment among many small ones shows in the total', async () => {
  const small = Array.from({ length: 20 }, () => ({ address: 'Zx1', amount: '0.001' }));
  await approve('TRANSFER', { destinations: [...small, { address: 'Zx2', amount: '500' }] });
  // 20 × 0.001 + 500 = 500.02, which the person sees even if the one large row is far down the
  // list.
  expect(asked()).toMatchObject([{ total: zano('500.02') }]);
});

// Each row has a request and the exact sentence for the page. The amount 0.0000000000001 has 13
// decimals, one more than ZANO allows. Sign-in messages fail in two ways: a bad nonce breaks the
// security validation, while a domain, address or URI that doesn't fit makes the content invalid.
test.each<readonly [method: string, params: object, error: string]>([
  ['TRANSFER', { destination: '', amount: '1' }, 'Invalid destination(s)'],
  ['TRANSFER', { destinations: [{ amount: '1' }] }, 'Invalid destination(s)'],
  ['TRANSFER', { destination: 'Zx1', amount: '0.0000000000001' }, 'Invalid decimal amount(s)'],
  [
    'TRANSFER',
    { destinations: Array(40_000).fill({ address: 'Zx1', amount: '1' }) },
    'Too many transfer outputs',
  ],
  // The node can't say what it is, so nobody could say what leaves.
  ['TRANSFER', { ...payment, assetId: unknownId }, 'Failed to fetch asset'],
  [
    'TRANSFER',
    { ...payment, destination: gateway },
    'Gateway addresses are temporarily disabled on the Zano network',
  ],
  [
    'IONIC_SWAP',
    {
      currentAssetID: zanoAssetId,
      currentAssetAmount: '0.0000000000001',
      destinationAssetID: zanoAssetId,
      destinationAssetAmount: '1',
    },
    'Failed to fetch one or both of assets',
  ],
  ['IONIC_SWAP_ACCEPT', {}, 'Failed to fetch proposal or assets info'],
  ['CREATE_ALIAS', { alias: 'alice' }, 'Alias already exists or incorrect'],
  ['ASSETS_WHITELIST_ADD', { asset_id: unknownId }, 'Failed to fetch asset'],
  ['BURN_ASSET', { assetId: unknownId, burnAmount: '1' }, 'Failed to burn asset'],
  [
    'REQUEST_MESSAGE_SIGN',
    { message: signInMessage({ nonce: '1' }) },
    'The message failed security validation and cannot be signed',
  ],
  ...[{ domain: 'bank.example' }, { address: 'Zx1' }, { uri: 'https://bank.example' }].map(
    (part) =>
      [
        'REQUEST_MESSAGE_SIGN',
        { message: signInMessage(part) },
        'The message payload content is invalid and cannot be signed',
      ] as const,
  ),
])('%s is refused before anybody is asked, case %#', async (method, params, error) => {
  // Asked directly and not through `approve`, which would wait for a sheet that must not come.
  expect(await page.request(method, params)).toEqual({ error });
  // Neither a sheet nor an order to the wallet: the refusal comes before both.
  expect([app.asked, app.orders()]).toEqual([[], []]);
});

test('a coin that only calls itself tdUSD shows its id, and the real one needs no node', async () => {
  // Has the ticker and the 4 decimals of the real one, so only the id can tell them apart.
  app.node.assets.push({
    asset_id: unknownId,
    ticker: 'tdUSD',
    full_name: 'Tindral Dollar',
    decimal_point: 4,
  });
  const { tdUsd } = VerifiedAssets;
  // Who accepts is the finalizer: `to_finalizer` is what they receive and `to_initiator` what they
  // give. The leg with amount 0 doesn't count as a second asset. 10,000,000 units at 4 decimals
  // are 1000.
  const proposal = (id: string) => ({
    proposal: {
      to_finalizer: [{ asset_id: id, amount: 10_000_000 }],
      to_initiator: [
        { asset_id: zanoAssetId, amount: 0 },
        { asset_id: zanoAssetId, amount: 10n ** 12n },
      ],
    },
  });
  // With a balance the wallet shows tdUSD, which puts it among the `known` assets of the sheet.
  app.wallet.setBalance(5n, tdUsd);
  app.wallet.engineReplies.set('ionic_swap_get_proposal_info', proposal(unknownId));
  await approve('IONIC_SWAP_ACCEPT', { hex_raw_proposal: 'abcd' });
  app.wallet.engineReplies.set('ionic_swap_get_proposal_info', proposal(tdUsd.id));
  // The real tdUSD must be described without the node, so the second proposal still reaches its
  // sheet.
  app.network.isDown = true;
  await approve('IONIC_SWAP_ACCEPT', { hex_raw_proposal: 'abcd' });
  // By which the sheet tells namesakes.
  const known = app.asked.map((request) => 'known' in request && request.known);
  expect(known).toEqual([1, 2].map(() => [VerifiedAssets.zano, tdUsd]));
  const receive = { amount: '1000', ticker: 'tdUSD' };
  expect(asked()).toEqual([
    { kind: 'swapAccept', send: zano('1'), receive: { ...receive, unverifiedId: unknownId } },
    { kind: 'swapAccept', send: zano('1'), receive: { ...receive, unverifiedId: null } },
  ]);
});

test('a swap of several assets on one side is refused', async () => {
  // Both legs are ZANO and neither is zero. Two such legs on one side are refused even when the
  // asset is the same.
  const legs = [1, 2].map((amount) => ({ asset_id: zanoAssetId, amount }));
  const proposal = { to_finalizer: legs, to_initiator: legs.slice(1) };
  app.wallet.engineReplies.set('ionic_swap_get_proposal_info', { proposal });
  expect(await page.request('IONIC_SWAP_ACCEPT')).toEqual({
    error: 'Swap proposals with more than one asset on a side are not supported',
  });
});

test('an alias shows its price; without one it is refused, and so is a second one after a doubt', async () => {
  expect(await approve('CREATE_ALIAS', { alias: '@Alice21' })).toMatchObject({
    data: { result: { tx_id: 'registered' } },
  });
  // The leading @ and the capital are gone on the sheet already, so the person approves the very
  // name that is registered below.
  expect(asked()).toEqual([{ kind: 'alias', alias: 'alice21', price: zano('1'), fee: zano('0.01') }]);
  expect(app.wallet.calls).toContainEqual(['registerAlias', { address: 'zano-address', alias: 'alice21' }]);

  // The price can't be had this once, and without a price there is nothing to put on a sheet.
  const reward = vi.spyOn(app.aliases, 'getAliasReward').mockRejectedValueOnce(new Error('no answer'));
  expect(await page.request('CREATE_ALIAS', { alias: 'alice22' })).toEqual({
    error: 'Alias already exists or incorrect',
  });
  // Shows that the refusal came after asking for the price, not from an earlier check of the name.
  expect(reward).toHaveBeenCalledOnce();
  app.aliases.unclearAlias = 'alice23';
  expect(await page.request('CREATE_ALIAS', { alias: 'alice23' })).toEqual({ error: mayHaveLeft });
  // Still only the sheet of the first alias: the other two requests were refused before anybody
  // was asked.
  expect(app.asked).toHaveLength(1);
});

test.each([
  ['TRANSFER', payment],
  ['BURN_ASSET', { assetId: zanoAssetId, burnAmount: '1' }],
])('after a lost answer to %s the page and the person read that it may have left', async (method, params) => {
  // Fails only the next call, so the second `approve` below goes through.
  app.wallet.failNext('invokeRaw', new BroadcastUncertainException('no answer'));
  expect(await approve(method, params)).toEqual({ error: mayHaveLeft });
  expect(app.told).toEqual([`No clear answer yet: ${mayHaveLeft}`]);
  // The sound belongs to a payment that is known to be sent, not to one in doubt.
  expect(app.sounds).toEqual([]);
  await approve(method, params);
  // A payment without a clear answer counts as approved, so the person is warned before paying a
  // second time.
  expect(app.asked).toMatchObject([{ isRepeated: false }, { isRepeated: true }]);
});

test('an alias that has become dearer under its sheet is not paid for', async () => {
  // The price is asked for twice: once for the sheet and once after the yes. The second reward is
  // a hundred times the first.
  vi.spyOn(app.aliases, 'getAliasReward')
    .mockResolvedValueOnce(AliasCost.fromReward(10n ** 12n))
    .mockResolvedValueOnce(AliasCost.fromReward(10n ** 14n));
  expect(await approve('CREATE_ALIAS', { alias: 'alice21' })).toEqual({
    error: 'An error occurred while creating alias',
  });
  expect(app.told).toEqual([expect.stringMatching(/^Nothing was sent: Things have changed/)]);
  // The price is compared before the registration, so the dearer alias never reaches the wallet.
  expect(app.wallet.calls).not.toContainEqual(['registerAlias', expect.anything()]);
});

test('what is leaving for a site keeps its other tabs from asking for the same', async () => {
  const held = app.wallet.holdNext('invokeRaw');
  const first = approve('TRANSFER', payment);
  // Waits for the order in the wallet and not just for the sheet, so that the payment is really on
  // its way when the other tab asks.
  await vi.waitFor(() => expect(app.orders()).toHaveLength(1));
  const again = { ...payment, destination: 'Zx2' };
  // The payee differs, but a site can have only one such request under way, whichever tab it comes
  // from.
  expect(await app.openPage().request('TRANSFER', again)).toEqual({ error: 'Request already pending' });
  const elsewhere = 'https://pay.shop.example';
  await app.trust(elsewhere);
  const askedElsewhere = app.openPage(elsewhere).request('TRANSFER', again);
  await vi.waitFor(() => expect(app.asked).toHaveLength(2));
  app.answer(false);
  await askedElsewhere;
  held.resolve();
  await first;
  await approve('TRANSFER', again);
  // The sheet on the other site is marked although the first payment was still held in the wallet:
  // the approval counts, not the outcome. The last one comes after the first has ended, so it is
  // asked again and marked too.
  expect(app.asked).toMatchObject([false, true, true].map((isRepeated) => ({ isRepeated })));
});

test('no other wallet pays for an alias when its price comes late', async () => {
  // Both lookups give this same price, so a change of price can't be what stops the registration.
  const reward = AliasCost.fromReward(10n ** 12n);
  const late = Promise.withResolvers<AliasCost>();
  const prices = vi
    .spyOn(app.aliases, 'getAliasReward')
    .mockResolvedValueOnce(reward)
    .mockReturnValueOnce(late.promise);
  const register = vi.spyOn(app.aliases, 'registerAlias');
  const answer = approve('CREATE_ALIAS', { alias: 'alice21' });
  // The second lookup starts after the yes. Only then does the other wallet take over, between the
  // approval and the registration.
  await vi.waitFor(() => expect(prices).toHaveBeenCalledTimes(2));
  app.sessions.begin('zano_2', FakeLifecycleWallet.opened(CoinType.zano));
  late.resolve(reward);
  expect(await answer).toHaveProperty('error');
  expect(register).not.toHaveBeenCalled();
});

test.each([
  // The next page may ask for it again.
  ['it was sent', null, /was sent/],
  ['nobody knows', new BroadcastUncertainException('no answer'), mayHaveLeft],
])('who has left page and browser meanwhile learns elsewhere that %s', async (_, failure, sentence) => {
  const held = app.wallet.holdNext('invokeRaw');
  const answer = approve('TRANSFER', payment);
  // The order must be in the wallet before the page goes; leaving while the sheet is still open
  // would be another case.
  await vi.waitFor(() => expect(app.orders()).toHaveLength(1));
  page.leave();
  app.takePrompterBack();
  if (failure) {
    held.reject(failure);
  } else {
    held.resolve();
  }
  // The promise of the page still settles with the true outcome, though nobody may be there to
  // read it.
  expect(await answer).toEqual(failure ? { error: mayHaveLeft } : { data: expect.anything() });
  expect(app.told).toEqual([expect.stringMatching(sentence)]);
});

test('so does who waits for a page that has given up', async () => {
  const held = app.wallet.holdNext('invokeRaw');
  const answer = approve('TRANSFER', { ...payment, timeout: 30_000 });
  await vi.waitFor(() => expect(app.orders()).toHaveLength(1));
  // Exactly the timeout that the page named, while the wallet still holds the order. The page no
  // longer waits, so the person has to be told.
  app.clock.advance(30_000);
  held.resolve();
  expect(await answer).toMatchObject({ data: {} });
  expect(app.told).toEqual([expect.stringContaining('What you approved was sent')]);
});

test.each([
  [new TransactionException('too many outputs'), 'Too many transfer outputs', /^Nothing was sent: /],
  [new TransactionException('Maximum of destinations'), 'Too many transfer outputs', /^Nothing was sent: /],
  [new InsufficientFundsException('maximum'), 'An error occurred while sending transfer', /Not enough funds/],
  [new RpcException('not enough money'), 'An error occurred while sending transfer', /Not enough funds/],
  // A page that hears of a plain failure would ask for a second payment.
  [new ArrivedPaymentException('first'), /did go out after all/, /did go out after all/],
])('%s', async (failure, page, person) => {
  // `page` is here the sentence expected by the page and hides the outer variable; `approve` still
  // uses the outer one. The type of a failure goes before its words: insufficient funds with the
  // text "maximum" must not read as too many outputs, though a plain transaction failure with
  // "Maximum" does.
  app.wallet.failNext('invokeRaw', failure);
  expect(await approve('TRANSFER', payment)).toEqual({ error: expect.stringMatching(page) });
  expect(app.told).toEqual([expect.stringMatching(person)]);
});

test('a burn names all that goes onto the chain with it', async () => {
  const serviceEntries = [{ service_id: 'bridge', body: '0x52' }];
  const params = { assetId: zanoAssetId, burnAmount: '2', nativeAmount: '0.1', serviceEntries };
  // Without an address there is nobody to pay: the native amount of 0.1 is left off the sheet, and
  // 0 goes to the wallet. With one, the second burn pays 0.1, or 100,000,000,000 units.
  await approve('BURN_ASSET', params);
  await approve('BURN_ASSET', { ...params, pointTxToAddress: 'Zx1' });
  const common = {
    kind: 'burn',
    amount: zano('2'),
    fee: zano('0.01'),
    entries: '[{"service_id":"bridge","body":"0x52"}]',
  };
  expect(asked()).toEqual([
    { ...common, payment: null },
    { ...common, payment: { address: 'Zx1', amount: zano('0.1'), isGateway: false } },
  ]);
  // The entries reach the wallet as the page gave them, while the sheet shows the same as JSON
  // text.
  const order = {
    fee: 10_000_000_000n,
    mixin: 15,
    service_entries_permanent: true,
    asset_id: zanoAssetId,
    burn_amount: 2_000_000_000_000n,
    service_entries: serviceEntries,
  };
  expect(app.orders()).toEqual([
    ['burn_asset', { ...order, native_amount: 0n }],
    ['burn_asset', { ...order, point_tx_to_address: 'Zx1', native_amount: 100_000_000_000n }],
  ]);
});

test('a swap proposal gives what the sheet says, and to whom', async () => {
  const answer = await approve('IONIC_SWAP', {
    destinationAssetID: VerifiedAssets.tdUsd.id,
    destinationAssetAmount: '10.12345',
    currentAssetID: zanoAssetId,
    currentAssetAmount: '1',
    destinationAddress: 'Zx1',
    expirationTimestamp: 12.7,
  });
  expect(answer).toMatchObject({ data: { result: { hex_raw_proposal: 'abcd' } } });
  // tdUSD has 4 decimals, so 10.12345 loses its last digit and shows as 10.1234. The time of 12.7
  // becomes 12. Sheet and order have the same shortened values.
  expect(asked()).toEqual([
    {
      kind: 'ionicSwap',
      send: zano('1'),
      receive: { amount: '10.1234', ticker: 'tdUSD', unverifiedId: null },
      counterparty: 'Zx1',
      expires: 12,
      fee: zano('0.01'),
    },
  ]);
  // Who proposes is the initiator, so the tdUSD they want stands in `to_initiator` and the ZANO
  // they give in `to_finalizer`. 10.1234 at 4 decimals is 101,234 units.
  const proposal = {
    to_initiator: [{ asset_id: VerifiedAssets.tdUsd.id, amount: 101_234n }],
    to_finalizer: [{ asset_id: zanoAssetId, amount: 10n ** 12n }],
    mixins: 15,
    fee_paid_by_a: 10_000_000_000n,
    expiration_time: 12,
  };
  expect(app.orders()).toEqual([['ionic_swap_generate_proposal', { proposal, destination_address: 'Zx1' }]]);
});

test('a sign-in that ran out under its sheet is not signed', async () => {
  // Good for one minute from now; the same message is used for both requests.
  const message = signInMessage({ expiry: new Date(app.clock.now() + 60_000).toISOString() });
  expect(await approve('REQUEST_MESSAGE_SIGN', { message })).toMatchObject({
    data: { result: { sig: 'signature' } },
  });
  expect(asked()).toEqual([{ kind: 'messageSign', message, isSignIn: true }]);
  const late = page.request('REQUEST_MESSAGE_SIGN', { message });
  // The sheet is up, so the message passed its first check while it was still good. It has to be
  // checked again after the yes.
  await vi.waitFor(() => expect(app.asked).toHaveLength(2));
  // Exactly to the expiry, at which the message already counts as run out.
  app.clock.advance(60_000);
  app.answer(true);
  expect(await late).toEqual({ error: 'The message failed security validation and cannot be signed' });
  // Only the first request was signed.
  expect(app.orders()).toHaveLength(1);
});
