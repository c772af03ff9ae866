/*
 * Drives the Tron bridge through a fake page and a fake wallet, and compares what the page gets,
 * what the person is asked and what the wallet is told. `newWallet` stubs the chain reads and the
 * signing, and `openShop` adds a site that already holds the permission. `answerOf` makes answers
 * comparable: a result stands as it is, an error becomes its code and text. The transactions come
 * from a shared JSON of vectors, where those with `rows` are to be signed and the others refused.
 */
import { expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { SendBlockedException } from '#/core/error/send_blocked';
import { InsufficientFundsException } from '#/core/error/transaction_errors';
import { orderOf } from '#/core/wallet/payments/payment_under_way';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import type { TronDappOrder } from '#/core/wallet/tron/tron_contracts';
import type { TronFeeQuote } from '#/core/wallet/tron/tron_fee_quote';
import type { TronRawTransaction } from '#/core/wallet/tron/tron_transaction';
import { DappMessages } from '#/l10n/dapp_messages';
import { answerOf, invalid, noWallet, unauthorized, unsupported } from '../testing/rpc_answers';
import { newTronBridge } from '../testing/tron_bridge';
import vectors from '../testing/web_app_tron.json';

const shop = 'https://shop.example';
const account = vectors.wallet;
const token = 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59';
const payee = 'TV311EvMxfXQzVbJFNbBvtyH1XjKp6qswU';
/**
 * Nothing but the total is filled in, since the tests just follow the quote from the wallet to the
 * question and on to the signing.
 */
const quote = { totalSun: 5n } as TronFeeQuote;

/**
 * Each call makes new mocks, so the counted calls and one-off rejections of one test don't reach
 * the next.
 */
function newWallet() {
  return Object.assign(FakeLifecycleWallet.opened(CoinType.tron), {
    address: account,
    callContract: async () => ({ isReverted: false, resultHex: '' }),
    quoteDappTransaction: vi.fn(async (_: TronRawTransaction) => quote),
    earlierDappTransaction: vi.fn(async (_: Pick<TronDappOrder, 'pageOrder'>) => 'open'),
    signDappTransaction: vi.fn(async (_: TronDappOrder) => 'c0ffee'),
    // One more than the token's number, so that the balance tells which token was asked for:
    // '1002000' gives 1002001n.
    trc10Balance: async (number: string) => BigInt(number) + 1n,
    // A byte array in a template turns into its decimal bytes with commas between, so the answer
    // shows exactly what was signed: `signed 72,105`.
    signMessageV2: async (message: Uint8Array) => `signed ${message}`,
  });
}

/** A page of a site that knows the wallet. */
async function openShop() {
  const wallet = newWallet();
  const world = newTronBridge(wallet);
  // Granted directly and not by a request of the page, so `asked` is still empty when a test
  // begins.
  await world.permissions.grant(shop, account, ['tron_accounts']);
  // `world` is also handed over whole: a test that sets `world.answer` has to set it on the object
  // itself, and the spread only copies its fields.
  return { ...world, world, wallet, page: await world.pages.open(shop) };
}

type Row = readonly [method: string, params: unknown, answer: unknown];

// The rows follow the order of checks in `dispatch`. Refused methods and questions about the chain
// need no wallet, the account lists come back empty, and what needs an address says that there is
// none.
test.each<Row>([
  ['personal_sign', ['Hello'], unsupported('personal_sign')],
  ['eth_chainId', undefined, '0x2b6653dc'],
  ['wallet_switchEthereumChain', [{ chainId: '0x2b6653dc' }], null],
  [
    'wallet_switchEthereumChain',
    [{ chainId: '0x1' }],
    [4902, 'Unrecognized chain ID 0x1. This wallet is connected to 0x2b6653dc only.'],
  ],
  ['eth_accounts', [], []],
  ['tron_accounts', [], []],
  ['tron_requestAccounts', [], noWallet],
  ['tron_signMessageV2', ['Hello'], noWallet],
])('without a Tron wallet %s of %j gives %j', async (method, params, answer) => {
  // A wallet is open here, but for another coin, so `walletIn` gives null for it.
  const { pages } = newTronBridge(FakeLifecycleWallet.opened(CoinType.ethereum));
  expect(answerOf(await (await pages.open()).request(method, params))).toEqual(answer);
});

test('a site asks once to know the wallet, by either name, and may sign nothing before', async () => {
  const { asked, pages } = newTronBridge(newWallet());
  const page = await pages.open(shop);
  // All methods get the same parameter. Those about accounts don't read it.
  const ask = async (method: string) => answerOf(await page.request(method, ['Hello']));
  expect(await ask('tron_accounts')).toEqual([]);
  expect(await ask('tron_signMessageV2')).toEqual(unauthorized);
  // The refusal comes without a question: a site that isn't let in can't make a prompt for signing
  // appear.
  expect(asked).toHaveLength(0);
  expect(await ask('tron_requestAccounts')).toEqual([account]);
  expect(await ask('eth_requestAccounts')).toEqual([account]);
  expect(await ask('eth_accounts')).toEqual([account]);
  // The second name finds the permission that the first one got, so one question covers both.
  expect(asked).toHaveLength(1);
});

// 256 is one more than a byte holds, '2' is a text, and an object with a length is no array, so
// `tronMessageBytes` refuses all three, as it does a missing parameter.
test.each<Row>([
  ['tron_multiSign', [{}], unsupported('tron_multiSign')],
  ['tron_blockNumber', [], unsupported('tron_blockNumber')],
  ...[undefined, [[1, 256]], [[1, '2']], [{ length: 1 }]].map(
    (params) =>
      ['tron_signMessageV2', params, invalid('the message must be a string or an array of bytes')] as const,
  ),
  ['wallet_watchAsset', [], invalid('expected {type, options}')],
  ['wallet_watchAsset', { type: 'ERC20' }, unsupported('wallet_watchAsset type ERC20')],
  ['wallet_watchAsset', { type: 'TRC20' }, invalid('options.address is not a valid TRON address')],
  [
    'wallet_watchAsset',
    { type: 'trc20', options: { address: account } },
    invalid('options.address is not a contract'),
  ],
])('a site that knows the wallet: %s of %j gives %j, and asks nobody', async (method, params, answer) => {
  const { asked, page } = await openShop();
  expect(answerOf(await page.request(method, params))).toEqual(answer);
  expect(asked).toEqual([]);
});

test('a person sees a message as it is signed', async () => {
  const { asked, page } = await openShop();
  // In UTF-8 'ü' takes the bytes 195 and 188, and 'ß' 195 and 159, so five letters and a line
  // break make eight numbers.
  for (const [message, signed] of [
    ['Grüße\n', '71,114,195,188,195,159,101,10'],
    [[72, 105], '72,105'],
    [[255, 0], '255,0'],
    [[], ''],
  ] as const) {
    expect(await page.request('tron_signMessageV2', [message])).toEqual({ result: `signed ${signed}` });
  }
  // Readable bytes are shown as text even if the page gave a list: 72 and 105 are 'Hi'. The byte
  // 255 can't occur in UTF-8, so that message is shown in hex.
  expect(asked).toMatchObject(
    [
      { text: 'Grüße\n', isHex: false },
      { text: 'Hi', isHex: false },
      { text: '0xff00', isHex: true },
      { text: '', isHex: false },
    ].map((message) => ({ message })),
  );
});

/**
 * The first of them has to stay the payment of 1.5 TRX, because several tests below use `payment`
 * or look at index 0.
 */
const honest = vectors.transactions.filter(({ rows }) => rows);
const [payment] = honest;

test('a transaction is priced, shown and signed as the page has built it', async () => {
  const { asked, page, wallet } = await openShop();
  for (const { transaction } of honest) {
    expect(await page.request('tron_signTransaction', [transaction])).toEqual({ result: 'c0ffee' });
  }
  expect(asked).toHaveLength(honest.length);
  expect(asked[0]).toMatchObject({
    intent: { kind: 'trxTransfer', amount: 1_500_000n },
    quote,
    earlier: 'open',
  });
  const signed = wallet.signDappTransaction.mock.calls.map(([order]) => order);
  const looked = wallet.earlierDappTransaction.mock.calls.map(([{ pageOrder }]) => pageOrder);
  // The lookup before the question and the signing after it must be given the same `pageOrder`.
  expect(signed.map(({ pageOrder }) => pageOrder)).toEqual(looked);
  const digits = ({ rawBytes }: TronDappOrder) => Buffer.from(rawBytes).toString('hex');
  // The signed bytes have to equal the page's digit for digit, apart from a leading 0x, which is
  // cut off first.
  expect(signed.map(digits)).toEqual(
    honest.map(({ transaction }) => String(Reflect.get(transaction, 'raw_data_hex')).replace(/^0x/, '')),
  );
  expect(signed[0]).toMatchObject({ expirationMs: 1767225660000, quote, row: { amount: 1_500_000n } });
  // As if the same was paid by hand.
  const byHand = { amount: 1_500_000n, asset: nativeAsset(CoinType.tron), destination: payee };
  expect(signed[0]?.order).toBe(orderOf(byHand));
  // 'TRC-10 payment' is among the honest kinds and yet not in this set, so such a payment carries
  // no `order`.
  const paying = honest.filter((_, place) => signed[place]?.order !== '').map(({ kind }) => kind);
  expect(new Set(paying)).toEqual(new Set(['payment', 'token payment']));
});

test("who pays with one of the chain's own tokens reads how much of it there is", async () => {
  const { asked, page } = await openShop();
  const sample = honest.find(({ kind }) => kind === 'TRC-10 payment');
  await page.request('tron_signTransaction', [sample?.transaction]);
  expect(asked[0]?.requester.holdings?.get('1002000')).toBe(1_002_001n);
});

test('who pays a page that says it has got nothing reads that they have approved about the same before', async () => {
  const { asked, page } = await openShop();
  // The first round fills the bridge's list of approved orders, and each request of the second
  // finds its like there. That round begins in `asked` at the index `honest.length`.
  for (const { transaction } of [...honest, ...honest]) {
    await page.request('tron_signTransaction', [transaction]);
  }
  const again = asked.slice(honest.length).map((request) => 'isRepeated' in request && request.isRepeated);
  expect(again).toEqual(honest.map(() => true));
});

test('a transaction that the wallet refuses troubles neither the node nor the person', async () => {
  const { asked, page, wallet } = await openShop();
  // A vector may come without a `code`. Then any number will do, but there still has to be an
  // error.
  for (const { code, transaction, what } of vectors.transactions.filter(({ rows }) => !rows)) {
    const { error } = await page.request('tron_signTransaction', [transaction]);
    expect(error, what).toMatchObject({ code: code ?? expect.any(Number) });
  }
  expect([asked, wallet.quoteDappTransaction.mock.calls]).toEqual([[], []]);
});

test('what the wallet says of a transaction that nobody can pay reaches the page', async () => {
  const { asked, page, wallet } = await openShop();
  // The quote is fetched before the person is asked, so its failure ends the request with no
  // question.
  wallet.quoteDappTransaction.mockRejectedValueOnce(new InsufficientFundsException('Not enough TRX'));
  const answer = await page.request('tron_signTransaction', [payment?.transaction]);
  expect(answerOf(answer)).toEqual([-32000, 'Not enough TRX']);
  expect(asked).toEqual([]);
});

test('whoever approves what then could not be written down reads that nothing was sent', async () => {
  const { page, wallet, world } = await openShop();
  const fullDisk = new SendBlockedException('The payment could not be written down', 'unrecorded');
  wallet.signDappTransaction.mockRejectedValueOnce(fullDisk);
  const answer = await page.request('tron_signTransaction', [payment?.transaction]);
  expect(answerOf(answer)).toEqual([-32000, fullDisk.message]);
  expect(world.told).toEqual([DappMessages.notSent, fullDisk.toFailure().localizedMessage()]);
  await page.request('tron_signTransaction', [payment?.transaction]);
  // The failed signing was not added to the approved orders, so the second try doesn't count as a
  // repeat.
  expect(world.asked[1]).toMatchObject({ isRepeated: false });
});

// The limit is inclusive: after 55,000 ms the wallet still signs, and one millisecond later it
// doesn't.
test.each([
  [55_000, 'c0ffee'],
  [55_001, invalid('the transaction expired while it waited for approval; try again')],
])('a yes after %s ms gives %j: the page needs time to send it', async (wait, answer) => {
  const { clock, page, wallet, world } = await openShop();
  // Runs while the question is open, so the time passes between the request and the yes.
  world.answer = async () => {
    clock.advance(wait);
    return true;
  };
  expect(answerOf(await page.request('tron_signTransaction', [payment?.transaction]))).toEqual(answer);
  // When it is too late the wallet must not be asked for a signature at all.
  expect(wallet.signDappTransaction).toHaveBeenCalledTimes(answer === 'c0ffee' ? 1 : 0);
});

test('a token is what its contract says', async () => {
  const { page, wallet, world } = await openShop();
  const suggest = async (symbol: string) => {
    // The spaces around the address have to go: the token is found all the same, and its id has
    // none.
    const options = { address: ` ${token} `, symbol, decimals: 2 };
    return answerOf(await page.request('wallet_watchAsset', [{ type: 'TRC20', options }]));
  };
  wallet.tokens.set(token, { isToken: true, name: null, symbol: null, decimals: null });
  expect(await suggest('GOLD')).toEqual(invalid('the contract does not answer decimals(); not a TRC-20'));
  // The contract's ticker and its 18 decimals win over the page's GOLD and 2.
  wallet.tokens.set(token, { isToken: true, name: 'Practice', symbol: 'PRACTICE', decimals: 18 });
  expect(await suggest('GOLD')).toBe(true);
  expect(world.added).toMatchObject([
    {
      id: `tron:${token}`,
      ticker: 'PRACTICE',
      name: 'Practice',
      decimals: 18,
      contract: token,
      chain: 'tron',
    },
  ]);
  // Without a symbol from the contract the page's is used and marked as such, while the decimals
  // are still the contract's 6.
  wallet.tokens.set(token, { isToken: true, name: null, symbol: null, decimals: 6 });
  expect(await suggest('GOLD')).toBe(true);
  // Three suggestions but two questions, since the first was refused before anyone was asked.
  expect(world.asked).toMatchObject([
    { token: world.added[0], isNamedBySite: false },
    { token: { ticker: 'GOLD', decimals: 6 }, isNamedBySite: true },
  ]);
});
