/*
 * Sends page requests through a bridge with a scripted wallet and checks what the page is
 * answered, what the person is asked and told, and which wallet methods run. Most tests start from
 * openShop, which grants the address to a site, opens a page there and returns a helper that
 * completes method and params. They steer the flow by replacing world.answer or a wallet mock,
 * then read world.asked, world.told or page.events. Each test builds its own world, so grants and
 * counts don't carry over.
 */
import { base58, base64 } from '@scure/base';
import { expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletClosedException } from '#/core/error/exceptions';
import { BroadcastUncertainException, TransactionException } from '#/core/error/transaction_errors';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { answerOf, invalid, unauthorized } from '../testing/rpc_answers';
import { newSolanaBridge, scriptedSolanaWallet } from '../testing/solana_bridge';
import vectors from '../testing/web_app_solana.json';
import { SolanaRefusalNotice, SolanaSignInApproval, SolanaTransactionApproval } from './solana_requests';

const shop = 'https://shop.example';
const address = vectors.wallet;
const transactionOf = (wanted: string) =>
  vectors.transactions.find(({ what }) => what === wanted)?.transaction ?? '';
const [payment, memo, stale, theft] = ['SOL', 'USDC and a memo', 'too old', "the stake's authority"].map(
  transactionOf,
) as [string, string, string, string];
/**
 * The signature expected of the scripted wallet. The same 64 bytes are expected inside signed
 * transactions.
 */
const signature = base58.encode(new Uint8Array(64).fill(7));
const toBase64 = (text: string) => base64.encode(new TextEncoder().encode(text));

/** A page of a site that knows the wallet. */
async function openShop(origin = shop, wallet = scriptedSolanaWallet()) {
  const world = newSolanaBridge(wallet);
  // Granted in the store directly, so no connect sheet gets into world.asked and the tests count
  // only what their own requests bring up.
  await world.permissions.grant(origin, address, ['solana_accounts']);
  const page = await world.pages.open(origin);
  // The params are spread after the address, so a case can replace it, as the one for another
  // address does.
  const request = async (method: string, params: object = {}) =>
    answerOf(await page.request(`solana_${method}`, { address, ...params }));
  return { world, wallet, page, request };
}

const rejected = [4001, 'User rejected the request.'];
const changed = [4900, 'Active wallet changed.'];

// Asking for accounts and disconnecting get plain answers, as for a site that isn't connected.
// Only requests that need a wallet, or that nobody knows, end in an error.
test.each([
  ['solana_accounts', []],
  ['solana_disconnect', null],
  ['solana_signMessage', [4900, 'The wallet is not available.']],
  ['solana_mint', [4200, 'The method "solana_mint" is not supported by this wallet.']],
])('without a Solana wallet %s gives %j', async (method, answer) => {
  const { pages } = newSolanaBridge(FakeLifecycleWallet.opened(CoinType.ethereum));
  expect(answerOf(await (await pages.open()).request(method))).toEqual(answer);
});

test('a site connects, is known from then on, and disconnects', async () => {
  const world = newSolanaBridge(scriptedSolanaWallet());
  const page = await world.pages.open();
  const ask = async (method: string) => answerOf(await page.request(`solana_${method}`));
  expect(await ask('accounts')).toEqual([]);
  expect(await ask('signTransaction')).toEqual(unauthorized);
  expect(await ask('requestAccounts')).toEqual([address]);
  expect(await ask('requestAccounts')).toEqual([address]);
  // Two connect requests have brought up one sheet: the grant answers the second.
  expect(world.asked).toHaveLength(1);
  expect(await ask('accounts')).toEqual([address]);
  expect(await ask('disconnect')).toBeNull();
  expect(await ask('accounts')).toEqual([]);
  // The repeated connect adds no event, because the accounts stayed the same. Disconnecting sends
  // two, the empty list first.
  expect(page.events).toEqual([
    { event: 'accountsChanged', payload: [address] },
    { event: 'accountsChanged', payload: [] },
    {
      event: 'disconnect',
      payload: { code: 4900, message: 'This site was disconnected from the wallet.' },
    },
  ]);
});

/**
 * Filled with the code of the letter A, so the bytes are valid text and nothing but their length
 * can be refused.
 */
const long = (length: number) => base64.encode(new Uint8Array(length).fill(65));

// The two limits on messages are separate. 16,384 and 16,385 bytes both take 21,848 characters of
// base64, so only a count of the decoded bytes can tell them apart. 25,000 bytes take 33,336
// characters and fail on the text already, before decoding. For the sign-in, the statement alone
// has 16,384 characters, and the lines around it come on top.
test.each<readonly [method: string, what: string, params: object, answer: unknown]>([
  ['signMessage', 'for another address', { address: 'another' }, unauthorized],
  [
    'signTransaction',
    'for another chain',
    { chain: 'solana:devnet' },
    [4901, 'This wallet is connected to solana:mainnet only.'],
  ],
  ['signMessage', 'without a message', {}, invalid('expected base64 text')],
  ['signMessage', 'of no base64', { message: 'A' }, invalid('expected base64 text')],
  ['signMessage', 'one byte too long', { message: long(16_385) }, invalid('the message is too long')],
  ['signMessage', 'far too long', { message: long(25_000) }, invalid('the base64 text is too long')],
  ['signTransaction', 'too long', { transaction: 'A'.repeat(2_049) }, invalid('the base64 text is too long')],
  ['signAllTransactions', 'of none', { transactions: [] }, invalid('expected a list of transactions')],
  [
    'signAllTransactions',
    'of 21',
    { transactions: Array(21).fill(payment) },
    invalid('at most 20 transactions can be signed at once'),
  ],
  ['signIn', 'without fields', { input: 'me' }, invalid('the sign-in input is not an object')],
  ['signIn', 'with a number', { input: { nonce: 5 } }, invalid('nonce is not text')],
  [
    'signIn',
    'with a line of its own',
    { input: { statement: 'Hi\nURI: x' } },
    invalid('statement holds a line break'),
  ],
  [
    'signIn',
    'with two lines in one',
    { input: { resources: ['a\r'] } },
    invalid('a resource is not one line of text'),
  ],
  [
    'signIn',
    'too long',
    { input: { statement: 'x'.repeat(16_384) } },
    invalid('the sign-in message is too long'),
  ],
])('%s %s: nobody is asked', async (method, _, params, answer) => {
  const { request, wallet, world } = await openShop();
  expect(await request(method, params)).toEqual(answer);
  // Malformed params end without any sheet, unlike the refusals further down, which the person
  // gets to read.
  expect(world.asked).toEqual([]);
  expect(wallet.signBytes).not.toHaveBeenCalled();
});

test('a message is signed as it is shown, byte for byte', async () => {
  const { request, wallet, world } = await openShop();
  // A text decoder drops a leading byte order mark by default. Here it has to stay, or the person
  // would read something other than what is signed.
  expect(await request('signMessage', { message: toBase64('\ufeffGood\tday!') })).toEqual({ signature });
  // This decodes to the bytes 255 and 0, which are no valid UTF-8, so the sheet shows them as hex.
  expect(await request('signMessage', { message: '/wA=' })).toEqual({ signature });
  // The longest message that is accepted; one byte more is refused in the table above.
  expect(await request('signMessage', { message: long(16_384) })).toEqual({ signature });
  expect(world.asked.slice(0, 2)).toMatchObject([
    { message: { text: '\ufeffGood\tday!', isHex: false } },
    { message: { text: '0xff00', isHex: true } },
  ]);
  // The raw bytes are signed, not the hex text that stood on the sheet.
  expect(wallet.signBytes.mock.calls[1]).toEqual([Uint8Array.of(255, 0)]);
});

const signInOf = (domain: string) =>
  toBase64(`${domain} wants you to sign in with your Solana account:\n${address}`);
const elsewhere = 'The sign-in names another site, account or network:';

// For the transaction as a message, slice(65) cuts off one byte for the number of signatures and
// one signature of 64 bytes. What is left is just what a transaction's signature covers, so
// signing it as a message would sign the payment. In the theft, the first transaction is fine by
// itself: one bad one refuses the whole list.
test.each<readonly [what: string, method: string, params: object, answer: unknown]>([
  [
    "another site's sign-in",
    'signMessage',
    { message: signInOf('bank.example') },
    [4200, `${elsewhere} bank.example`],
  ],
  [
    'a transaction as a message',
    'signMessage',
    { message: base64.encode(base64.decode(payment).slice(65)) },
    [4200, 'This wallet does not sign a transaction as a message.'],
  ],
  ['another site', 'signIn', { input: { domain: 'bank.example' } }, [4200, `${elsewhere} bank.example`]],
  ['another account', 'signIn', { input: { address: 'mine' } }, [4200, `${elsewhere} mine`]],
  ['another network', 'signIn', { input: { chainId: 'devnet' } }, [4200, `${elsewhere} devnet`]],
  [
    'a theft',
    'signAllTransactions',
    { transactions: [payment, theft] },
    [4200, "This wallet refuses transactions that hand the wallet's stake to someone else."],
  ],
  ['an old one', 'signTransaction', { transaction: stale }, invalid('the transaction expired; try again')],
])('%s: the person reads what was refused, then the page', async (_, method, params, answer) => {
  const { request, wallet, world } = await openShop();
  const isRead = Promise.withResolvers<boolean>();
  // Holds the person's answer back, so the notice is still open when the test looks at it.
  world.answer = () => isRead.promise;
  const answering = request(method, params);
  // The bridge does asynchronous work before it asks, so the notice isn't there at once.
  await vi.waitFor(() => expect(world.asked).toHaveLength(1));
  expect(world.asked[0]).toBeInstanceOf(SolanaRefusalNotice);
  isRead.resolve(false);
  expect(await answering).toEqual(answer);
  expect(wallet.signBytes).not.toHaveBeenCalled();
  expect(wallet.signDappTransaction).not.toHaveBeenCalled();
});

test('whoever has read three refusals reads no more of them, and is still asked', async () => {
  const { request, world } = await openShop();
  world.answer = async () => false;
  for (let count = 1; count <= 4; count += 1) {
    await request('signIn', { input: { domain: 'bank.example' } });
  }
  // Four refusals have brought up three notices; the fourth went to the page alone.
  expect(world.asked).toHaveLength(3);
  await request('signMessage', { message: toBase64('Hello') });
  // The limit counts notices only, so a proper request still gets its sheet.
  expect(world.asked).toHaveLength(4);
});

test('signing in connects, and the text is for this site and wallet whatever the page leaves out', async () => {
  const wallet = scriptedSolanaWallet();
  const world = newSolanaBridge(wallet);
  // Plain HTTP is accepted for localhost, while the other HTTP site at the end of this test is
  // turned away.
  const page = await world.pages.open('http://localhost:5173');
  // The domain differs from the origin in case only, which still counts as the same site. A field
  // that is null is treated as left out.
  const input = {
    domain: 'LOCALHOST:5173',
    statement: 'Welcome',
    uri: null,
    chainId: 'mainnet',
    nonce: 'abc',
    resources: ['https://a.example', 'b'],
  };
  const { result } = await page.request('solana_signIn', { input });
  // The domain stays in capitals as the page wrote it, and no URI line appears for the null.
  const text = `LOCALHOST:5173 wants you to sign in with your Solana account:\n${address}\n\nWelcome\n\nChain ID: mainnet\nNonce: abc\nResources:\n- https://a.example\n- b`;
  expect(result).toEqual({ address, signedMessage: toBase64(text), signature });
  expect(wallet.signBytes).toHaveBeenCalledExactlyOnceWith(new TextEncoder().encode(text));
  expect(page.events).toEqual([{ event: 'accountsChanged', payload: [address] }]);

  // Without input the domain comes from the origin, with its port but without the scheme.
  const short = await page.request('solana_signIn', {});
  const shortText = `localhost:5173 wants you to sign in with your Solana account:\n${address}`;
  expect(short.result.signedMessage).toBe(toBase64(shortText));
  // The same text may also come as an ordinary message, since it names this site and this account.
  expect(await page.request('solana_signMessage', { address, message: toBase64(shortText) })).toEqual({
    result: { signature },
  });
  // Only the first sign-in connects. False stands both for a sign-in of a site already connected
  // and for a request that is no sign-in at all.
  expect(world.asked.map((request) => request instanceof SolanaSignInApproval && request.connects)).toEqual([
    true,
    false,
    false,
  ]);
  const insecure = await world.pages.open('http://shop.example');
  expect(answerOf(await insecure.request('solana_signIn'))).toEqual([
    4100,
    'Only HTTPS origins can connect to the wallet.',
  ]);
});

test('several transactions are approved at once, and come back signed in their order', async () => {
  const { request, world } = await openShop();
  const signed = (transaction: string) => {
    const bytes = base64.decode(transaction);
    // Byte 0 holds the number of signatures, so the first signature fills bytes 1 to 64. The end
    // of fill is exclusive.
    bytes.fill(7, 1, 65);
    return base64.encode(bytes);
  };
  expect(await request('signAllTransactions', { transactions: [payment, memo] })).toEqual({
    transactions: [signed(payment), signed(memo)],
  });
  // A single transaction is answered with its signature as well, which the answer for a list
  // doesn't have.
  expect(await request('signTransaction', { transaction: payment, chain: 'solana:mainnet' })).toEqual({
    signature,
    transaction: signed(payment),
  });
  // Two requests make two sheets, and the first holds both reviews in the order they were sent.
  // Its payment is 1,500,000,000 lamports, or 1.5 SOL.
  expect(world.asked).toMatchObject([
    { reviews: [{ sends: [{ amount: 1_500_000_000n }] }, { memos: ['Order 17'] }] },
    { reviews: [{ fee: 5_000n }] },
  ]);
});

test('what expired while the person was reading is not signed', async () => {
  const { request, wallet, world } = await openShop();
  // The mock says no from the start, and yet the approval is shown first: the wallet is asked
  // about the blockhash only after the person has said yes.
  wallet.isBlockhashValid.mockResolvedValue(false);
  expect(await request('signAndSendTransaction', { transaction: payment })).toEqual(
    invalid('the transaction expired; try again'),
  );
  expect(world.asked).toEqual([expect.any(SolanaTransactionApproval), expect.any(SolanaRefusalNotice)]);
  expect(wallet.signDappTransaction).not.toHaveBeenCalled();
});

test('the app locks while a payment leaves: its page gets the signature, and nobody is told that it failed', async () => {
  const { request, wallet, world } = await openShop();
  // Locks in the middle of sending and then leaves the outcome open. The signature exists by then,
  // because signing comes before sending, so the page can still be given it.
  wallet.sendDappTransaction.mockImplementation(async () => {
    world.session.lock();
    throw new BroadcastUncertainException('nobody knows');
  });
  expect(await request('signAndSendTransaction', { transaction: payment })).toEqual({ signature });
  expect([world.told, world.sounds]).toEqual([[], 0]);
});

type Shop = Awaited<ReturnType<typeof openShop>>;

/**
 * Some of these return a promise, which the test awaits, so the change is complete before the
 * interrupted step goes on.
 */
const changes: readonly (readonly [string, (shop: Shop) => unknown])[] = [
  ['the app locks', ({ world }) => world.session.lock()],
  ['the site is disconnected', ({ world }) => world.bridge.revoke(shop, address)],
  ['another wallet opens', ({ world }) => world.session.begin('solana_2', scriptedSolanaWallet())],
  ['the page leaves', ({ page }) => page.leave()],
];
const switched = 'What you approved was not sent, because you switched wallets before it could leave.';
/**
 * In the order in which they run. The approval lies between the first and the second.
 */
const steps = ['simulateDappTransaction', 'isBlockhashValid', 'signDappTransaction'] as const;

// Four changes at three steps make twelve cases.
test.each(changes.flatMap(([what, change]) => steps.map((step) => [what, step, change] as const)))(
  '%s during %s: nothing is signed for it or sent',
  async (_, step, change) => {
    const started = await openShop();
    const { request, wallet, world } = started;
    // Read before the mock is replaced below, since afterwards it would give back the replacement.
    const act: (...values: never[]) => Promise<unknown> = wallet[step].getMockImplementation() ?? vi.fn();
    wallet[step].mockImplementation(async (...values: unknown[]) => {
      // The change comes first and the step then succeeds as usual, so it is no failure of the
      // step that stops the payment.
      await change(started);
      return (await act(...(values as never[]))) as never;
    });
    expect(await request('signAndSendTransaction', { transaction: payment })).toEqual(changed);
    expect(wallet.sendDappTransaction).not.toHaveBeenCalled();
    // If the change comes while signing, the wallet has been called already. Its result is then
    // dropped and never sent.
    expect(wallet.signDappTransaction).toHaveBeenCalledTimes(step === 'signDappTransaction' ? 1 : 0);
    // Whoever has said yes by then hears of it, unless the app has locked.
    const told = world.session.wallet === wallet ? ['Nothing was sent', expect.any(String)] : [switched];
    // During the simulation nobody has approved anything yet, so there is nothing to report, and a
    // locked session has no wallet. Of the other changes, a disconnected site and a page that left
    // keep the same wallet and give a title with a text, while another wallet gives the single
    // sentence about switching.
    const hears = step !== 'simulateDappTransaction' && world.session.wallet !== null;
    expect(world.told).toEqual(hears ? told : []);
  },
);

test('a second request waits for no sheet, also while the first is still being looked at', async () => {
  const { request, wallet, world } = await openShop();
  const trial = Promise.withResolvers<void>();
  const act = wallet.simulateDappTransaction.getMockImplementation();
  // Keeps the first request in its simulation until the test lets go, at a point where no sheet is
  // open yet.
  wallet.simulateDappTransaction.mockImplementation(async (keys, bytes) => {
    await trial.promise;
    return act?.(keys, bytes) as never;
  });
  world.answer = async () => false;
  const first = request('signTransaction', { transaction: payment });
  // Without this wait the second request could arrive before the first has got as far as the
  // simulation.
  await vi.waitFor(() => expect(wallet.simulateDappTransaction).toHaveBeenCalled());
  expect(await request('signMessage', { message: toBase64('Hi') })).toEqual([
    -32002,
    'Request already pending. Please wait.',
  ]);
  trial.resolve();
  // The first request wasn't disturbed: it goes on to its sheet, where the person declines.
  expect(await first).toEqual(rejected);
});

// A TransactionException means that the payment certainly failed, so page and person both hear of
// it. Any other error leaves open whether it arrived, so the page gets the signature and the
// person reads that the outcome is unclear.
test.each<readonly [error: Error, answer: unknown, told: readonly string[]]>([
  [
    new TransactionException('It is missing a signature'),
    [-32000, 'It is missing a signature'],
    ['Nothing was sent', "The transaction couldn't be completed. Please try again."],
  ],
  // Whoever reads that this failed pays again.
  [
    new Error('request timed out'),
    { signature },
    ['No clear answer yet', expect.stringContaining('unclear')],
  ],
])('a payment that ends with %s', async (error, answer, told) => {
  const { request, wallet, world } = await openShop();
  wallet.sendDappTransaction.mockRejectedValue(error);
  expect(await request('signAndSendTransaction', { transaction: payment })).toEqual(answer);
  // Neither ending plays the sound, not even the one where the page receives a signature.
  expect([world.told, world.sounds]).toEqual([told, 0]);
});

// A TransactionException passes its message on to the page. The text of an unexpected error stays
// inside, and the page reads only that it was internal.
test.each<readonly [Error, unknown]>([
  [new WalletClosedException('closed'), [4900, 'The wallet is not available.']],
  [new TransactionException('The Solana node refused: no'), [-32000, 'The Solana node refused: no']],
  [new Error('a fault'), [-32603, 'Internal error']],
])('a page reads of %s in its own words', async (error, answer) => {
  const { request, wallet } = await openShop();
  // Fails in the simulation, before any sheet, so the answer comes from the error alone and not
  // from a choice of the person.
  wallet.simulateDappTransaction.mockRejectedValue(error);
  expect(await request('signTransaction', { transaction: payment })).toEqual(answer);
});
