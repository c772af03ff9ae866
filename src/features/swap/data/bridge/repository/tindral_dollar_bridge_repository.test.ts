/*
 * Runs the bridge's repository against a scripted client and a clock that is moved by hand: quotes
 * at both rates, opening orders, their status, and the number helpers underneath. Many cases come
 * from JSON vectors, where amounts are text because JSON has no bigint. A test sets the open
 * wallet and the script, calls the repository and compares the result, and often also the list of
 * requests that were made. That list is how caching, pauses and early refusals are proved.
 */
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { SwapRoute } from '#/core/swaps/swap_route';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { parseJson } from '#/core/utils/parse_json';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { swapAmountToAtomic } from '../../../domain/amounts/swap_amount';
import { BridgeCoin } from '../../../domain/bridge/bridge_coin';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { ProviderOrder } from '../../../domain/orders/provider_order';
import {
  type BridgeQuestion,
  type BridgeScript,
  Refused,
  scriptedBridge,
} from '../../../testing/scripted_bridge';
import amountVectors from '../../../testing/swap_amounts.json';
import quoteVectors from '../../../testing/swap_quotes.json';
import statusVectors from '../../../testing/swap_status.json';
import { atomicCeil, exactAmountText, sameDecimalAmount } from '../bridge_amounts';
import { BridgeRates } from './bridge_rates';
import { netOfShare } from './bridge_rows';
import { fitExactOutput } from './fit_exact_output';
import { TindralDollarBridgeRepository } from './tindral_dollar_bridge_repository';

const sidesOf = ({ from, to }: { readonly from: string; readonly to: string }) => ({
  from: knownAsset(from),
  to: knownAsset(to),
});

/**
 * Everything is open unless a test says otherwise, so a refusal comes from what the test itself
 * changed.
 */
const allOpen = {
  open: true,
  payoutsOpen: true,
  coinDeposits: ['BTC', 'XMR', 'ZEC'],
  coinPayouts: ['BTC', 'XMR', 'ZEC'],
};
const anyAddress = { baseAddress: '' };
const zanoAddress =
  'ZxBvJDuQjMG9R2j4WnYUhBYNrwZPwuyXrC7FHdVmWqaESgowDvgfWtiXeNGu8Px9B24pkmjsA39fzSSiEQG1ekB225ZnrMTBp';

/**
 * These are shared by the helpers below and set anew before each case, rows of test.each included,
 * so no wallet or limit leaks from one case into the next.
 */
let clock: FakeClock;
let open: CoinType;
let routerMax: bigint | null;
beforeEach(() => {
  clock = new FakeClock();
  open = CoinType.zano;
  routerMax = null;
});

/**
 * The test's own script is spread last and so replaces the defaults of the same name.
 */
function bridgeWith(script: BridgeScript) {
  const { client, questions } = scriptedBridge({
    status: () => allOpen,
    'wallet-query-address': () => anyAddress,
    ...script,
  });
  const repository = new TindralDollarBridgeRepository(client, {
    clock,
    // Read at the time of the call and not when the repository is built, so a test may change the
    // open wallet at any point before it asks.
    openWallet: () => ({ coin: open }) as WalletBase,
    estimateTronDeposit: async () =>
      routerMax === null ? null : { networkFee: 45_000_000n, maxAmount: routerMax },
  });
  return { repository, questions };
}

/**
 * A quote is refused when the wrong wallet is open, so the vectors open the one that the source
 * asset needs, and Zano's where there is none.
 */
const openWalletOf = (from: string) => {
  open = SwapRoute.walletCoinFor(knownAsset(from)) ?? CoinType.zano;
};

test.each(quoteVectors.bridge)('$from → $to at a floating rate: $what', async (vector) => {
  const { amount, amountTo, estimate, from, inTdusd, max, min, refuses } = vector;
  openWalletOf(from);
  routerMax = vector.routerMax ? BigInt(vector.routerMax) : null;
  // A deposit that is to become ZANO can bring two estimates. The one without an output asset asks
  // for the worth in tdUSD and gets inTdusd; any other gets the estimate of the vector.
  const { repository } = bridgeWith({
    'fee-estimate': ({ body }) =>
      inTdusd && body.inputAsset === 'USDT' && !body.outputAsset ? inTdusd : estimate,
  });
  const sides = sidesOf(vector);
  const [row] = await repository.getQuotes({ ...sides, amount: BigInt(amount), rateType: 'float' });
  // Tokens that no wallet of ours holds are counted with 18 places.
  const expected = vector.to === 'WBTC:ETH' ? 10_512_349_000_000_000n : amountTo && BigInt(amountTo);
  // Missing fields are compared as null, so a limit that turns up where the vector has none fails
  // the test too.
  expect(row).toMatchObject({
    ok: refuses === undefined,
    error: refuses ?? null,
    amountTo: expected ?? null,
    min: min ? BigInt(min) : null,
    max: max ? BigInt(max) : null,
  });
});

test.each(quoteVectors.fixed)('the search for a fixed rate: $what', async (vector) => {
  const { amount, amountTo, asks, buffer, floating, places } = vector;
  const { from, to } = sidesOf(vector);
  const asked: string[] = [];
  // The budget is the amount without its buffer, in basis points and rounded down: 100,000,000
  // with a buffer of 10 leaves 99,900,099.
  const fit = await fitExactOutput({
    budget: (BigInt(amount) * 10_000n) / BigInt(10_000 + buffer),
    inDecimals: from.decimals,
    outPlaces: places,
    start: floating,
    ask: async (output) => {
      // Answers are handed out by position: the count of earlier questions picks the pair, so it
      // must be read before the new question is added.
      const [, needed = ''] = asks[asked.length] ?? [];
      asked.push(output);
      return atomicCeil(needed, from.decimals, 'inputAmount');
    },
  });
  // The questions are compared as text and in order, which pins down both the steps of the search
  // and the number of places sent.
  expect(asked).toEqual(asks.map(([output]) => output));
  expect(fit && swapAmountToAtomic(fit, to.decimals, 'output')).toBe(amountTo ? BigInt(amountTo) : null);
});

/**
 * Repeats the pair and the output of the question, as an answer for exactly this output would. A
 * request without an output asset means tdUSD.
 */
const exactAnswer = ({ body }: BridgeQuestion, inputAmount: string) => ({
  exactOutput: true,
  inputAsset: body.inputAsset,
  inputNetwork: body.inputNetwork,
  inputAmount,
  outputAsset: body.outputAsset ?? 'TDUSD',
  outputNetwork: body.outputNetwork,
  estimatedOutput: body.outputAmount,
  minUsdcOut: '99000000',
  minDaiOut: '99000000000000000000',
});

const usdtIn = sidesOf({ from: 'USDT:ETH', to: 'TDUSD:ZANO' });

test('who names what is to arrive pays a little more than the bridge needs now', async () => {
  open = CoinType.ethereum;
  const { repository } = bridgeWith({
    'fee-estimate': (question) =>
      question.body.outputAmount === undefined
        ? { estimatedOutput: 100.1 }
        : exactAnswer(question, '100.123456'),
  });
  const quotes = (amountTo: bigint, rateType = 'fixed') =>
    repository.getReceiveQuotes({ ...usdtIn, amountTo, rateType });
  // The bridge needs 100.123456 USDT, or 100,123,456 units. A tenth of a percent on top makes
  // 100,223,579.456, which is rounded up to 100,223,580. At a floating rate there is no quote by
  // the amount received, so the list is empty.
  expect(await quotes(1_000_000n)).toMatchObject([
    { ok: true, amountTo: 1_000_000n, amountFrom: 100_223_580n, rateType: 'fixed' },
  ]);
  expect(await quotes(1_000_000n, 'float')).toEqual([]);
});

test.each<[string, { readonly from: string; readonly to: string }, CoinType, string, unknown]>([
  [
    'another wallet is open',
    { from: 'BTC:BTC', to: 'TDUSD:ZANO' },
    CoinType.monero,
    'float',
    'This swap runs from your Bitcoin wallet. Open it to continue.',
  ],
  [
    'a coin is paid out from Zano',
    { from: 'TDUSD:ZANO', to: 'BTC:BTC' },
    CoinType.bitcoin,
    'float',
    'This swap runs from your Zano wallet. Open it to continue.',
  ],
  [
    'a deposit needs its own wallet',
    { from: 'USDT:TRX', to: 'TDUSD:ZANO' },
    CoinType.ethereum,
    'float',
    'This swap runs from your TRON wallet. Open it to continue.',
  ],
  [
    'coins have no fixed rate',
    { from: 'XMR:XMR', to: 'TDUSD:ZANO' },
    CoinType.monero,
    'fixed',
    'Fixed rate is not supported for XMR swaps.',
  ],
  [
    'nor has ZANO',
    { from: 'ZANO:ZANO', to: 'USDC:ETH' },
    CoinType.zano,
    'fixed',
    'Fixed rate is not supported when selling ZANO.',
  ],
  ['ZANO isn’t sold on TRON', { from: 'ZANO:ZANO', to: 'USDT:TRX' }, CoinType.zano, 'float', undefined],
  ['no such pair', { from: 'SOL:SOL', to: 'TDUSD:ZANO' }, CoinType.solana, 'float', undefined],
])('%s: nothing is priced', async (_, pair, wallet, rateType, error) => {
  // Set by hand and not by openWalletOf, because some cases are about the wrong wallet.
  open = wallet;
  const { questions, repository } = bridgeWith({ 'withdrawal-tokens': () => ({ payload: usdcRows }) });
  const rows = await repository.getQuotes({ ...sidesOf(pair), amount: 10_000_000n, rateType });
  // No text in the table means that the list must be empty: such a pair gets no row at all, not a
  // row with an error.
  expect(rows.map((row) => row.error)).toEqual(error === undefined ? [] : [error]);
  // The refusal has to come before an estimate is asked for.
  expect(questions.filter(({ path }) => path === 'fee-estimate')).toEqual([]);
});

const usdcContract = '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48';
const usdcRows = [{ symbol: 'USDC', address: usdcContract, decimals: 6 }];
/** With its payment id. */
const integratedAddress = `iZ${'1'.repeat(106)}`;
/**
 * Forty hex digits, so it has the form of a contract. It doubles as the payee's address in the
 * orders below.
 */
const strangeContract = `0x${'ab'.repeat(20)}`;

test('a token that our wallets hold is never paid out in another contract', async () => {
  // The stranger stands first and in small letters, so neither the order of the list nor the
  // spelling of the symbol may decide which contract is taken.
  let rows = [{ symbol: 'usdc', address: strangeContract, decimals: 6 }, ...usdcRows];
  const { questions, repository } = bridgeWith({
    'withdrawal-tokens': () => ({ payload: rows }),
    rates: () => ({ buy: 1 }),
    'initiate-swap-route': () => ({ paymentId: 'p', integratedAddress }),
  });
  const order = {
    ...sidesOf({ from: 'TDUSD:ZANO', to: 'USDC:ETH' }),
    amount: 1_000_000n,
    amountTo: null,
    withdrawalAddress: strangeContract,
  };
  const opened = await repository.createOrder(order);
  // The order id joins the payment id and the time of opening, which the status is later asked
  // with. 100 tdUSD at a price of 1 bring 100 USDC, less 0.4 percent.
  expect(opened).toMatchObject({
    id: `p|${clock.now()}`,
    depositAddress: integratedAddress,
    amountTo: 99_600_000n,
  });
  // The request before the last one opened the order, and it must name the known contract.
  expect(questions.at(-2)?.body).toMatchObject({
    destinationChain: 'ETHEREUM',
    destinationAsset: usdcContract,
  });
  // Ten minutes end the life of the remembered list. Without this step the old rows would still be
  // used and the next order would go through.
  clock.advance(600_000);
  rows = rows.slice(0, 1);
  // Its list has none that we know, so the bridge can't pay it out.
  rows.push({ symbol: 'EURC', address: strangeContract, decimals: 6 });
  // A list that was read isn't overruled by the shipped table, though the table has USDC.
  await expect(repository.createOrder(order)).rejects.toThrow('Tindral Dollar does not support tdUSD → USDC');
});

test('while the bridge’s list can’t be read, ours stands in, and it isn’t asked for all the time', async () => {
  const { questions, repository } = bridgeWith({
    rates: () => ({ buy: 1 }),
    'withdrawal-tokens': () => {
      throw new Refused(500, 'down');
    },
  });
  const order = { ...sidesOf({ from: 'TDUSD:ZANO', to: 'USDC:ETH' }), amount: 1_000_000n, rateType: 'float' };
  // The first quote fails to read the list and starts the pause. At 29,999 ms the list isn't asked
  // for, at 30,000 ms it is and fails again, and the last quote falls into the new pause.
  for (const passedMs of [0, 29_999, 1, 0]) {
    clock.advance(passedMs);
    expect(await repository.getQuotes(order)).toMatchObject([{ ok: true, amountTo: 99_600_000n }]);
  }
  // Four quotes make three requests. The rates are asked for once, since 30 seconds are within
  // their minute.
  expect(questions.map(({ path }) => path)).toEqual(['withdrawal-tokens', 'rates', 'withdrawal-tokens']);
});

const bitcoinAddress = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const coinFigures = { estimatedOutput: 950, minBtcDepositTdusd: 20, maxBtcWithdrawalTdusd: 10_000 };

test('one wrong letter in a payee’s address, and nothing is opened', async () => {
  const { repository } = bridgeWith({
    'fee-estimate': () => ({ ...coinFigures, estimatedOutput: 0.01 }),
    'initiate-swap-route': () => ({ paymentId: 'p', integratedAddress }),
  });
  const orderTo = (withdrawalAddress: string) =>
    repository.createOrder({
      ...sidesOf({ from: 'TDUSD:ZANO', to: 'BTC:BTC' }),
      amount: 10_000_000n,
      amountTo: null,
      withdrawalAddress,
    });
  // Blanks around the address are cut off before it is checked and stored.
  expect(await orderTo(` ${bitcoinAddress} `)).toMatchObject({ payoutAddress: bitcoinAddress });
  // A single changed character breaks the checksum of the address, so the typo is found without
  // asking the bridge.
  await expect(orderTo(bitcoinAddress.replace('kr6', 'kr7'))).rejects.toThrow(
    'The bridge cannot pay out to that Bitcoin address — check it and try again',
  );
});

const coinDeposit = {
  status: 'WAITING',
  address: bitcoinAddress,
  zanoAddress,
  destinationChain: 'ZANO',
  destinationAsset: 'TDUSD',
};

// Each case changes one field of an otherwise good answer. An address is handed to the user only
// if it is unused, valid and bound to the wallet and asset that were asked for.
test.each<[string, object, string | null]>([
  ['as asked', {}, null],
  ['for somebody else', { zanoAddress: zanoAddress.replace('Zx', 'Zy') }, 'could not be verified'],
  ['for another asset', { destinationAsset: 'ZANO' }, 'could not be verified'],
  ['used before', { status: 'SEEN' }, 'could not be verified'],
  ['with a typo', { address: bitcoinAddress.replace('kr6', 'kr7') }, 'could not be verified'],
])('a deposit address %s', async (_, lie, refusal) => {
  open = CoinType.bitcoin;
  const { repository } = bridgeWith({
    'fee-estimate': () => coinFigures,
    btc: () => ({ ...coinDeposit, ...lie }),
  });
  const created = repository.createOrder({
    ...sidesOf({ from: 'BTC:BTC', to: 'TDUSD:ZANO' }),
    amount: 1_000_000n,
    amountTo: null,
    withdrawalAddress: zanoAddress,
  });
  if (refusal) {
    await expect(created).rejects.toThrow(refusal);
  } else {
    // 950 tdUSD at 4 places are 9,500,000 units. Nothing is taken off for our share here, unlike
    // with contract deposits.
    expect(await created).toMatchObject({ id: `btc-deposit:${bitcoinAddress}`, amountTo: 9_500_000n });
  }
});

// Each case spoils one field of the confirmation. An exact payout must repeat the amount, still be
// running, cost something, and name an address that carries a payment id.
test.each<[string, object, string | null]>([
  ['is confirmed', {}, null],
  ['is another one', { destinationAmount: '99' }, 'did not confirm the exact amount'],
  ['has ended', { quoteExpiresAt: 0 }, 'did not confirm the exact amount'],
  ['costs nothing', { sourceAmount: '0' }, 'did not confirm the exact amount'],
  ['has no address', { integratedAddress: '' }, 'missing "integratedAddress"'],
  ['has one without a payment id', { integratedAddress: zanoAddress }, 'missing "integratedAddress"'],
])('an exact payout that %s', async (_, lie, refusal) => {
  const { repository } = bridgeWith({
    'withdrawal-tokens': () => ({ payload: usdcRows }),
    'initiate-swap-route': () => ({
      paymentId: 'p',
      integratedAddress,
      sourceAmount: '25.12341',
      destinationAmount: 25,
      quoteExpiresAt: clock.now() + 600_000,
      ...lie,
    }),
  });
  const created = repository.createOrder({
    ...sidesOf({ from: 'TDUSD:ZANO', to: 'USDC:ETH' }),
    amount: 260_000n,
    amountTo: 25_000_000n,
    withdrawalAddress: strangeContract,
  });
  if (refusal) {
    await expect(created).rejects.toThrow(refusal);
  } else {
    // The bridge wants 25.12341 tdUSD, which 4 places can't hold. 251,234.1 units are rounded up
    // to 251,235, since paying less would fall short. That stays below the 260,000 that were
    // offered.
    expect(await created).toMatchObject({ amount: 251_235n, amountTo: 25_000_000n });
  }
});

test('an exact payout is told with as many places as it will have', async () => {
  const { repository } = bridgeWith({
    'withdrawal-tokens': () => ({
      payload: [{ symbol: 'ETH', address: `0x${'0'.repeat(40)}`, decimals: 18 }],
    }),
    'initiate-swap-route': ({ body: { destinationAmount } }) => ({
      paymentId: 'p',
      integratedAddress,
      sourceAmount: '4000',
      destinationAmount,
      quoteExpiresAt: clock.now() + 600_000,
    }),
  });
  const created = repository.createOrder({
    ...sidesOf({ from: 'TDUSD:ZANO', to: 'ETH:ETH' }),
    amount: 40_000_000n,
    amountTo: 1_123_456_789_000_000_000n,
    withdrawalAddress: strangeContract,
  });
  // The payout has 8 places here: 1.123456789 ETH is cut to 1.12345678, and the order must show
  // that and not what was typed.
  expect(await created).toMatchObject({ amountTo: 1_123_456_780_000_000_000n });
});

test('what the bridge closed is asked for anew, and a bridge that says nothing opens no order', async () => {
  open = CoinType.bitcoin;
  // A variable behind the script, so that the bridge can change its mind after the repository is
  // built.
  let status: () => unknown = () => ({ ...allOpen, coinDeposits: [] });
  const { repository } = bridgeWith({ status: () => status(), 'fee-estimate': () => coinFigures });
  const sides = sidesOf({ from: 'BTC:BTC', to: 'TDUSD:ZANO' });
  const [row] = await repository.getQuotes({ ...sides, amount: 1_000_000n, rateType: 'float' });
  expect(row?.error).toBe('The bridge is not taking BTC right now. Try again later.');
  // The clock hasn't moved, so the remembered status still says "closed". That the order fails
  // with "could not confirm" instead shows that it asked anew.
  status = () => {
    throw new Refused(500, 'down');
  };
  const order = { ...sides, amount: 1_000_000n, amountTo: null, withdrawalAddress: zanoAddress };
  await expect(repository.createOrder(order)).rejects.toThrow(
    'The bridge could not confirm it is taking BTC swaps right now. Try again in a moment.',
  );
});

/**
 * Turns the text amounts of the vectors into bigints by the start of the field's name. BigInt
 * throws on null, so a vector must leave out an amount that isn't known.
 */
const orderOf = (order: object) =>
  Object.fromEntries(
    Object.entries(order).map(([name, value]) => [name, /^amount/.test(name) ? BigInt(value) : value]),
  ) as Partial<ProviderOrder>;

const depositTxId = '5'.repeat(64);

test.each(statusVectors.sessions)('a payout’s status: $what', async ({ order, session, ...pair }) => {
  const { questions, repository } = bridgeWith({
    'swap-route': () => ({
      swapSessions: [
        { id: 7, depositTxId },
        { id: 3, depositTxId: 'old' },
      ],
    }),
    'swap-session': () => session,
  });
  // The id has two parts: the route "a/b" and the time 17.
  const question = { ...sidesOf(pair), provider: 'tindraldollar_bridge', id: 'a/b|17' };
  expect(await repository.getOrderStatus(question)).toMatchObject({
    amountTo: null,
    payoutHash: '',
    depositHash: depositTxId,
    ...orderOf(order),
  });
  // The route is escaped, so its slash doesn't split the path, and the time goes into "after". Of
  // the two sessions, the one with id 7 is followed by its deposit and the old one isn't asked
  // for.
  expect(questions.map(({ path }) => path)).toEqual([
    'swap-route/a%2Fb?after=17',
    `swap-session/${depositTxId}`,
  ]);
});

test.each(statusVectors.codes)('the bridge’s number $code', async ({ code, status }) => {
  const { repository } = bridgeWith({ 'zano-side-uuid': () => ({ status: code }) });
  // The prefix "deposit:" sends the question to the settlement by uuid instead of to the payout
  // routes.
  const question = { ...usdtIn, provider: 'tindraldollar_bridge', id: 'deposit:u' };
  expect((await repository.getOrderStatus(question)).status).toBe(status);
});

test.each(statusVectors.settlements)('a deposit’s status: $what', async ({ order, settlement, to }) => {
  const { repository } = bridgeWith({ 'zano-side-uuid': () => settlement });
  const sides = sidesOf({ from: 'USDT:ETH', to });
  const question = { ...sides, provider: 'tindraldollar_bridge', id: 'deposit:u' };
  // The default null comes first, so a vector that names amountTo replaces it and one that doesn't
  // demands null.
  expect(await repository.getOrderStatus(question)).toMatchObject({ amountTo: null, ...orderOf(order) });
});

test.each(statusVectors.coins)('a coin’s status: $what', async (vector) => {
  const { deposit, depositId, error, order, settlement } = vector;
  // A coin's order has two sources: the deposit by its address, and the settlement on Zano's side.
  // Both are scripted, and the vector decides what each of them says.
  const { repository } = bridgeWith({ btc: () => deposit, 'zano-side-uuid': () => settlement });
  const sides = sidesOf({ from: 'BTC:BTC', to: 'TDUSD:ZANO' });
  const id = `btc-deposit:${depositId}`;
  const asked = repository.getOrderStatus({ ...sides, provider: 'tindraldollar_bridge', id });
  if (error) {
    await expect(asked).rejects.toThrow(error);
  } else {
    expect(await asked).toMatchObject(orderOf(order ?? {}));
  }
});

test.each(statusVectors.ids)('the order id $id', ({ createdAt, id, route }) => {
  expect(TindralDollarBridge.decodeOrderId(id)).toEqual({ routeId: route, createdMs: createdAt });
});

test.each(quoteVectors.texts)('the refusal "$text"', ({ gives, text }) => {
  expect(TindralDollarBridge.refusalText(text)).toBe(gives);
});

test.each(amountVectors.rates)('the bridge’s rates: $what', (vector) => {
  const { amount, fromDecimals, receives, shown, toDecimals, ...rates } = vector;
  // What is left of the vector serves as the bridge's answer. Both numbers are checked: what the
  // rates give, and what is shown once our share is off.
  const received = new BridgeRates(rates).receiveAmount(BigInt(amount), fromDecimals, toDecimals);
  expect([received, netOfShare(received)]).toEqual([BigInt(receives), BigInt(shown)]);
});

test.each(amountVectors.exact)('$amount with $places of $decimals places', (vector) => {
  const { amount, decimals, places, text } = vector;
  expect(exactAmountText(BigInt(amount), decimals, places)).toBe(text);
});

test.each(amountVectors.needed)('$text is needed', ({ amount, decimals, text }) => {
  expect(atomicCeil(text, decimals, 'inputAmount')).toBe(BigInt(amount));
});

// The answer is kept as JSON text and read by the app's own parser, so that numbers arrive here
// just as they would from the bridge.
test.each(amountVectors.same)('$answered for $asked', ({ answered, asked, same }) => {
  expect(sameDecimalAmount(parseJson(answered), asked)).toBe(same);
});

test.each(amountVectors.delivered)('$delivered delivered for $expected', (vector) => {
  const { amount, decimals, delivered, expected } = vector;
  // Twelve places stand for XMR in these vectors, anything else for BTC.
  const coin = decimals === 12 ? BridgeCoin.xmr : BridgeCoin.btc;
  // Where the vector has null, the delivered amount must be null too: && passes it on before
  // BigInt could throw.
  expect(coin.deliveredAtomic(delivered, expected)).toBe(amount && BigInt(amount));
});
