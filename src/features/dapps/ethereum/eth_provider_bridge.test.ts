/*
 * Drives the Ethereum bridge as a web page would and checks both the answers and what a person was
 * asked on the way. `newEthBridge` supplies pages, permissions and a record of the approvals in
 * `asked`; the fake wallet echoes what it is given, so an answer shows what reached the node or
 * the signer. The tables go from no Ethereum wallet over an unknown site to one that has been let
 * in, and the later tests cover signing, suggested tokens, errors of the node, limits on reading,
 * and revoking.
 */
import { privateKeyToAccount } from 'viem/accounts';
import { expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { ContractRevertException } from '#/core/error/transaction_errors';
import { EvmRpcException } from '#/core/wallet/evm/evm_rpc_exception';
import { WrongNetworkException } from '#/core/wallet/sync/wrong_network_exception';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { newEthBridge } from '../testing/eth_bridge';
import { answerOf, invalid, noWallet, unauthorized, unsupported } from '../testing/rpc_answers';
import { publishedTypes as published, typedDataOf } from '../testing/typed_data_of';
import { EthSignApproval } from './eth_requests';

const shop = 'https://shop.example';
const account = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
/**
 * Pages and grants get the address in small letters, while people see it with its checksum.
 */
const own = account.toLowerCase();
const stranger = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
/**
 * What the two permission methods answer to a site that has been let in.
 */
const descriptors = [
  {
    parentCapability: 'eth_accounts',
    invoker: shop,
    caveats: [{ type: 'restrictReturnedAccounts', value: [own] }],
  },
];
/**
 * The message carries an `amount` that its type does not declare. It is no part of what is signed,
 * so the summary further down must list `text` alone.
 */
const typed = (domain: object) => ({
  types: { EIP712Domain: [{ name: 'name', type: 'string' }], Note: [{ name: 'text', type: 'string' }] },
  primaryType: 'Note',
  domain,
  message: { text: 'Hello', amount: '0' },
});

/** It signs with what it was given, so that the test can read it. */
function newWallet() {
  // `rpcCall` answers with its own arguments, so an answer such as ['eth_getBalance', [own,
  // 'latest']] shows exactly what the node was sent.
  return Object.assign(FakeLifecycleWallet.opened(CoinType.ethereum), {
    address: account,
    rpcCall: vi.fn(async (method: string, params: readonly unknown[]): Promise<unknown> => [method, params]),
    signPersonalMessage: async (message: Uint8Array) => `signed ${new TextDecoder().decode(message)}`,
    // A digest cannot be read back, so only its length is told.
    signDigest: async (digest: Uint8Array) => `signed ${digest.length} bytes`,
  });
}

/** A page of a site that knows the wallet. */
async function openShop(wallet = newWallet()) {
  const world = newEthBridge(wallet);
  // The grant comes before the page is opened, so that the page hears of the account at once. The
  // last test waits for that event.
  await world.permissions.grant(shop, own, ['eth_accounts']);
  return { ...world, world, wallet, page: await world.pages.open(shop) };
}

/**
 * 0x89 is 137, the number that the table below asks for as a plain number.
 */
const otherChain = [4902, 'Unrecognized chain ID 0x89. This wallet is connected to 0x1 only.'];

type Row = readonly [method: string, params: unknown, answer: unknown];

// The open wallet is one of Solana. The number of the chain and the refusal of a method need no
// wallet, questions about accounts come back empty, and whatever needs an address or a node fails.
// A chain may be named as '0x1' or as 1.
test.each<Row>([
  ['eth_sign', [own, '0x'], unsupported('eth_sign')],
  ['wallet_sendTransaction', [{}], [-32601, unsupported('wallet_sendTransaction')[1]]],
  ['eth_chainId', undefined, '0x1'],
  ['net_version', [], '1'],
  ['eth_accounts', [], []],
  ['eth_coinbase', [], null],
  ['wallet_getPermissions', [], []],
  ['eth_requestAccounts', [], noWallet],
  ['eth_blockNumber', [], noWallet],
  ['wallet_switchEthereumChain', [{ chainId: '0x1' }], null],
  ['wallet_addEthereumChain', [{ chainId: 1 }], null],
  ['wallet_switchEthereumChain', [{ chainId: 137 }], otherChain],
  ['wallet_switchEthereumChain', [], invalid('expected [{chainId}]')],
])('without an Ethereum wallet %s of %j gives %j', async (method, params, answer) => {
  const { pages } = newEthBridge(FakeLifecycleWallet.opened(CoinType.solana));
  expect(answerOf(await (await pages.open()).request(method, params))).toEqual(answer);
});

// Reading the chain needs no permission, and accounts are told as an empty list instead of an
// error. Parameters that are no list are wrapped: '0x02' arrives as ['0x02'], and null or
// undefined as []. `eth_mining` is refused as unauthorized here, though a site that has been let
// in hears that it is unsupported: permission is checked first.
test.each<Row>([
  ['eth_accounts', [], []],
  ['wallet_getPermissions', [], []],
  ['eth_getBalance', [own, 'latest'], ['eth_getBalance', [own, 'latest']]],
  ['eth_sendRawTransaction', '0x02', ['eth_sendRawTransaction', ['0x02']]],
  ['web3_clientVersion', undefined, ['web3_clientVersion', []]],
  ['web3_clientVersion', null, ['web3_clientVersion', []]],
  ['personal_sign', ['Hello', own], unauthorized],
  ['eth_sendTransaction', [{}], unauthorized],
  ['wallet_watchAsset', {}, unauthorized],
  ['eth_mining', [], unauthorized],
  [
    'wallet_requestPermissions',
    [{ snap: {} }],
    invalid('wallet_requestPermissions supports only eth_accounts'),
  ],
])('a site that nobody has let in: %s of %j gives %j', async (method, params, answer) => {
  const { asked, pages } = newEthBridge(newWallet());
  expect(answerOf(await (await pages.open(shop)).request(method, params))).toEqual(answer);
  // Refusals must come before any prompt, so that an unknown site cannot make the wallet show
  // something.
  expect(asked).toEqual([]);
});

// Everything here is settled without a person: the site is let in already, or the request is
// malformed. Making the first "A" of the address small breaks its checksum, which is why that `to`
// is refused. A transaction without `to` would deploy a contract, and a bad `gasLimit` is reported
// under the name "gas".
test.each<Row>([
  ['eth_accounts', [], [own]],
  ['eth_coinbase', [], own],
  ['eth_requestAccounts', [], [own]],
  ['wallet_requestPermissions', [{ eth_accounts: {} }], descriptors],
  ['eth_mining', [], unsupported('eth_mining')],
  ['personal_sign', ['Hello', stranger], unauthorized],
  ['personal_sign', ['Hello', 'Bo'], invalid('expected [message, address]')],
  ['personal_sign', [7, own], invalid('message must be a string')],
  ['eth_signTypedData_v4', [own, '{'], invalid('typed data is not valid JSON')],
  ['eth_signTypedData_v3', [typed({}), own], invalid('expected [address, typedData]')],
  [
    'eth_signTypedData_v4',
    [own, typed({ chainId: 137 })],
    invalid('Provided chainId 137 must match the active chain 1'),
  ],
  ['eth_sendTransaction', [], invalid('expected [transaction]')],
  [
    'eth_sendTransaction',
    [{ from: stranger, to: own }],
    [4100, 'The "from" address does not match the connected account.'],
  ],
  ['eth_sendTransaction', [{ from: account, data: '0x00' }], [4200, 'Contract deployment is not supported.']],
  ...[
    [{ to: account.replace('A', 'a') }, '"to" is not a valid address'],
    [{ to: stranger, value: -1 }, '"value" is not a quantity'],
    [{ to: stranger, data: '0x123' }, '"data" is not hex bytes'],
    [{ to: stranger, gasLimit: 'much' }, '"gas" is not a quantity'],
    [{ to: stranger, chainId: '0x89' }, 'transaction chainId does not match the active chain 0x1'],
  ].map(
    ([tx, detail]) =>
      ['eth_sendTransaction', [{ from: account, ...(tx as object) }], invalid(`${detail}`)] as const,
  ),
  ['wallet_watchAsset', [], invalid('expected {type, options}')],
  ['wallet_watchAsset', { type: 'ERC721' }, unsupported('wallet_watchAsset type ERC721')],
  ['wallet_watchAsset', { type: 'ERC20' }, invalid('options.address is not a valid address')],
])('a site that knows the wallet: %s of %j gives %j, and asks nobody', async (method, params, answer) => {
  const { asked, page } = await openShop();
  expect(answerOf(await page.request(method, params))).toEqual(answer);
  expect(asked).toEqual([]);
});

test('a person sees a message as it is signed', async () => {
  const { asked, page } = await openShop();
  // A sign-in message whose first line names `site`, while its URI stays that of the shop. Only
  // the named domain changes between the cases.
  const signIn = (site: string) =>
    `${site} wants you to sign in with your Ethereum account:\n${account}\n\nURI: ${shop}\nVersion: 1`;
  const hexOf = (text: string) => `0x${Buffer.from(text).toString('hex')}`;
  // Bytes that are readable text are shown as text even when they arrive as hex. 0x00ff is not, so
  // it is shown as hex, and the fake signer prints its two bytes as a zero character and a
  // replacement character.
  for (const [message, signed] of [
    ['Good day', 'Good day'],
    [hexOf('Grüß Gott'), 'Grüß Gott'],
    ['0x00ff', '\u0000\ufffd'],
    [signIn('shop.example'), signIn('shop.example')],
    [signIn('bank.example'), signIn('bank.example')],
    [`${signIn('shop.example')}\nI owe you a house.`, `${signIn('shop.example')}\nI owe you a house.`],
    [`${signIn('bank.example')}\u0001`, `${signIn('bank.example')}\u0001`],
    [`${signIn('shop.example')}\u0001`, `${signIn('shop.example')}\u0001`],
  ] as const) {
    // What is signed is the same whether the message was shown as text, as hex or as a sign-in.
    expect(await page.request('personal_sign', [message, account])).toEqual({ result: `signed ${signed}` });
  }
  // Some pages name the account first.
  expect(await page.request('personal_sign', [account, 'Bye'])).toEqual({ result: 'signed Bye' });
  // The order is that of the requests above. One line too many, and a message is no sign-in any
  // more but plain text to be read in full. A control character turns the text into hex; if such a
  // message names another site, the mismatch is still told, and if it names the site itself, no
  // sign-in is claimed.
  expect(asked.map((request) => request instanceof EthSignApproval && request.subject)).toMatchObject([
    { message: { text: 'Good day', isHex: false }, siwe: null },
    { message: { text: 'Grüß Gott', isHex: false }, siwe: null },
    { message: { text: '0x00ff', isHex: true }, siwe: null },
    { siwe: { domain: 'shop.example', uri: shop }, siweDomainMismatch: false },
    { siwe: { domain: 'bank.example' }, siweDomainMismatch: true },
    { message: { text: expect.stringContaining('house') }, siwe: null, siweDomainMismatch: false },
    { message: { isHex: true }, siwe: { domain: 'bank.example' }, siweDomainMismatch: true },
    { message: { isHex: true }, siwe: null, siweDomainMismatch: false },
    { message: { text: 'Bye' } },
  ]);
  // The wallet as the rest of the app shows it.
  expect(asked[0]?.requester).toMatchObject({ host: 'shop.example', address: account });
});

test('typed data is shown as it is signed, in both versions', async () => {
  const { asked, page } = await openShop();
  for (const version of ['v3', 'v4']) {
    // The domain declares `name` as a string, so 5 cannot be encoded.
    expect(
      await page.request(`eth_signTypedData_${version}`, [own, JSON.stringify(typed({ name: 5 }))]),
    ).toEqual({
      error: { code: -32602, message: expect.stringContaining('typed data cannot be encoded') },
    });
    expect(
      await page.request(`eth_signTypedData_${version}`, [own, JSON.stringify(typed({ name: 'Notes' }))]),
    ).toEqual({ result: 'signed 32 bytes' });
  }
  const subject = { summary: { name: 'Notes', primaryType: 'Note', fields: [['text', 'Hello']] } };
  // Two entries for four requests: those that could not be encoded asked nobody.
  expect(asked).toMatchObject([{ subject }, { subject }]);
});

// The same 77 is the number of a piece or an amount, depending on what the contract answers. With
// 18 decimals it is an amount; without decimals it names one piece, of which the order gives 1.
// Under item type 4 the buyer chooses the piece, so the approval is unlimited.
test.each([
  ['a collectible', '2', null, { amount: 1n, number: 77n }],
  ['a token that the order calls one', '0x2', 18, { amount: 77n }],
  ['any that its buyer names', '4', null, { unlimited: true }],
  ['one of a kind of which there are many', '3', null, { amount: 1n, number: 77n }],
])('a market order gives away what its contract makes of it: %s', async (_, itemType, decimals, order) => {
  const { asked, page, wallet } = await openShop();
  // `decimals` is the only thing in which the contracts of these cases differ.
  wallet.tokens.set(stranger, { isToken: true, name: null, symbol: null, decimals });
  const offer = [{ itemType, token: stranger, identifierOrCriteria: '77', startAmount: '1' }];
  const market = { chainId: 1, verifyingContract: own };
  const data = typedDataOf(published.marketOrder, { offerer: own, offer }, market);
  expect(await page.request('eth_signTypedData_v4', [own, data])).toEqual({ result: 'signed 32 bytes' });
  expect(asked).toMatchObject([{ subject: { orders: [{ contract: stranger, ...order }], isUnseen: false } }]);
});

test.each([
  ['votes again only when it is the same proposal', 'Ballot(uint256 proposalId,uint8 support)', 'proposalId'],
  ['pays again whatever the amount is', 'Withdraw(uint256 amount,uint256 salt)', 'amount'],
])('who signs what nobody can read hears that they do it again: who %s', async (_, type, number) => {
  const { asked, page } = await openShop();
  // The place in the list serves as the salt. It differs each time, and must not make a repetition
  // look new.
  for (const [salt, value] of [412, 999, 999].entries()) {
    const data = typedDataOf(type, { [number]: value, salt }, { verifyingContract: stranger });
    await page.request('eth_signTypedData_v4', [own, data]);
  }
  // With amounts 412, 999 and 999 the second request already counts as a repetition; with
  // proposals of these numbers only the third does, since 412 and 999 are different votes.
  const repeated = [false, number === 'amount', true];
  expect(asked).toMatchObject(repeated.map((isRepeated) => ({ subject: { isRepeated } })));
});

test('a signature waits for a silent node only once', async () => {
  const { asked, page, wallet } = await openShop();
  // Never settles, as with a node that takes the question and does not answer.
  const silence = () => new Promise<never>(() => {});
  Object.assign(wallet, { describeTokenContract: silence, getBalances: silence });
  vi.useFakeTimers();
  try {
    const message = { owner: own, spender: own, value: 5 };
    const permit = typedDataOf(published.permit, message, { verifyingContract: stranger });
    const signing = page.request('eth_signTypedData_v4', [own, permit]);
    // The contract's description and the balances both stay unanswered, yet the person must be
    // asked within three seconds. Waits laid end to end would add up.
    await vi.advanceTimersByTimeAsync(3_000);
    expect(asked).toHaveLength(1);
    await signing;
  } finally {
    // Also after a failure, or the tests that follow would run on a clock that stands still.
    vi.useRealTimers();
  }
});

test('who signed a message can be asked', async () => {
  const signer = privateKeyToAccount(`0x${'7'.repeat(64)}`);
  const signature = await signer.signMessage({ message: 'Hello' });
  // No wallet is open: finding out who signed takes only the message and the signature.
  const page = await newEthBridge(null).pages.open();
  const ask = async (...params: unknown[]) => answerOf(await page.request('personal_ecRecover', params));
  expect(await ask('Hello', signature)).toBe(signer.address.toLowerCase());
  expect(await ask('0x48656c6c6f', signature)).toBe(signer.address.toLowerCase());
  expect(await ask(5, signature)).toEqual(invalid('expected [message, signature]'));
  expect(await ask('Hello', '0x00')).toEqual(invalid('signature must be 65 bytes of hex'));
  // 65 bytes is the right length, so this passes the check of the form and fails only when the
  // signer is computed.
  expect(await ask('Hello', `0x${'ff'.repeat(65)}`)).toEqual(
    invalid('signature does not recover to an address'),
  );
});

test('a token is what its contract says', async () => {
  const { page, wallet, world } = await openShop();
  const contract = '0x1000000000000000000000000000000000000001';
  const suggest = async (symbol: unknown, address = contract) =>
    answerOf(
      await page.request('wallet_watchAsset', [{ type: 'ERC20', options: { address, symbol, decimals: 2 } }]),
    );
  // `account` is not among the fake wallet's tokens and so has no code. This contract has code but
  // no decimals, which is a different refusal.
  wallet.tokens.set(contract, { isToken: true, name: null, symbol: null, decimals: null });
  expect(await suggest('GOLD', account)).toEqual(invalid('options.address has no contract code'));
  expect(await suggest('GOLD')).toEqual(invalid('the contract does not answer decimals(); not an ERC-20'));
  // The contract's own symbol wins over the site's "GOLD", which is used only where the contract
  // gives none.
  for (const symbol of ['PRACTICE', null]) {
    wallet.tokens.set(contract, { isToken: true, name: 'Practice\n', symbol, decimals: 18 });
    expect(await suggest('GOLD')).toBe(true);
  }
  // The contract still gives no symbol and the site's is no text, so the start of the address has
  // to do.
  expect(await suggest(5)).toBe(true);
  // The 18 decimals are the contract's, not the 2 that the site claims, and the line break after
  // the name is gone.
  const token = { id: `ethereum:${contract}`, name: 'Practice', decimals: 18, contract, chain: 'ethereum' };
  expect(world.added).toMatchObject([
    { ...token, ticker: 'PRACTICE' },
    { ...token, ticker: 'GOLD' },
    { ...token, ticker: '0x1000…' },
  ]);
  // What was added is what the person was shown, one prompt for each token.
  expect(world.asked).toMatchObject(world.added.map((added) => ({ token: added })));
});

test('web apps read what the node and its contracts refuse', async () => {
  const { page, wallet } = await openShop();
  const read = async (error: Error) => {
    // Fails a single call, so each case below sets its own error.
    wallet.rpcCall.mockRejectedValueOnce(error);
    return (await page.request('eth_call', [{}])).error;
  };
  const reverted = { message: 'execution reverted', data: '0x08c379a0' };
  // A code that the node gave is kept. The revert below has none and gets -32000, but both keep
  // the data from which a page reads the reason.
  expect(await read(new EvmRpcException(reverted.message, 3, reverted.data))).toEqual({
    code: 3,
    ...reverted,
  });
  expect(await read(new ContractRevertException(reverted.message, reverted.data))).toEqual({
    code: -32000,
    ...reverted,
  });
  // Whose node it is, no page learns.
  expect(await read(new WrongNetworkException('The node at home.example is on the wrong network'))).toEqual({
    code: -32000,
    message: 'The wallet has no node of this network.',
  });
  // An unexpected fault keeps its text to itself: "a fault" does not reach the page.
  expect(await read(new TypeError('a fault'))).toEqual({ code: -32603, message: 'Internal error' });
});

test('a few reads of a tab reach the node at a time, and none of a page that has gone', async () => {
  const { page, pages, wallet } = await openShop();
  // Holds the reads open, so that the number of calls shows how many run at once.
  const gate = Promise.withResolvers<unknown>();
  wallet.rpcCall.mockImplementation(() => gate.promise);
  const reads = Array.from({ length: 50 }, () => page.request('eth_blockNumber'));
  await vi.waitFor(() => expect(wallet.rpcCall).toHaveBeenCalledTimes(4));
  // A second tab has places of its own, so its read is the fifth call although 46 of the first
  // tab's still wait.
  void (await pages.open('https://other.example')).request('eth_blockNumber');
  await vi.waitFor(() => expect(wallet.rpcCall).toHaveBeenCalledTimes(5));
  // The page leaves before the gate opens. The waiting reads must then settle without a call to
  // the node, which keeps the count at five.
  page.leave();
  gate.resolve('0x1');
  await Promise.all(reads);
  expect(wallet.rpcCall).toHaveBeenCalledTimes(5);
});

test('a page that reads one megabyte after the other leaves time for everybody else', async () => {
  const { page, wallet } = await openShop();
  wallet.rpcCall.mockResolvedValue([{ data: 'x'.repeat(500_000) }]);
  const started = performance.now();
  await Promise.all([1, 2, 3].map(() => page.request('eth_getLogs', [{}])));
  // A lower bound only, so a slow machine cannot break it. The three reads are asked for together;
  // the time comes from the pauses after their long answers.
  expect(performance.now() - started).toBeGreaterThan(290);
});

test('a site that says goodbye hears of it before its answer, and once only', async () => {
  const { page, permissions } = await openShop();
  // Waits for the event of the opening, so that the list below holds both in a sure order.
  await vi.waitFor(() => expect(page.events).toHaveLength(1));
  expect(await page.request('wallet_revokePermissions', [{ eth_accounts: {} }])).toEqual({ result: null });
  // Read right after the answer without waiting, which proves that the event came first.
  expect(page.events).toEqual([
    { event: 'accountsChanged', payload: [own] },
    { event: 'accountsChanged', payload: [] },
  ]);
  expect(permissions.all.size).toBe(0);
  // Nothing is left to revoke. The answer is the same, but no third event follows.
  expect(await page.request('wallet_revokePermissions')).toEqual({ result: null });
  expect(page.events).toHaveLength(2);
});
