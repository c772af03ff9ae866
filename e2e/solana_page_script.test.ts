/*
 * Checks the wallet object that the Solana page script registers by the Wallet Standard, from
 * inside a page whose wallet side is played by prepared answers. inPage evaluates text in the
 * page, emit sends it events, wallet.answers holds the reply to each method and requests records
 * what was asked. The tests share the globals that beforeEach sets in the page. Those that compare
 * only later requests empty the list after connecting.
 */
import { beforeEach, expect, test } from 'vitest';
import { SolanaTabBinding } from '#/features/dapps/solana/solana_tab_binding';
import { openProviderPage } from './driver/open_provider_page';

const address = 'AKnL4NNf3DGWZJS6cPknBuEGnVsV4A4m5tgebLHaRSZ9';
/** 64 times the byte 1, and once less. */
const signature = '2AXDGYSE4f2sz7tvMMzyHvUfcoJmxudvdhBcmiUSo6ijwfYmfZYsKRxboQMPh3R4kUhXRVdtSXFXMheka4Rc4P2';
const address32 = (letter: string) => letter.repeat(32);

/**
 * The page can find a wallet in two ways: by the event that announces one, which this script
 * listens to, and by the app-ready event that beforeEach sends. Both push to found, so a wallet
 * registered by both would be there twice.
 */
const wallet = openProviderPage({
  newTab: (parts) => new SolanaTabBinding(parts),
  handler: 'solanaProviderRequest',
  emitter: '__twSolanaEmit',
  script: `
    window.found = [];
    window.changes = [];
    const take = ({ detail }) => detail({ register: (wallet) => found.push(wallet) });
    addEventListener('wallet-standard:register-wallet', take);`,
});
const { emit, inPage, requests } = wallet;
const changes = () => inPage('changes');

beforeEach(async () => {
  Object.assign(wallet.answers, {
    solana_requestAccounts: { result: [address] },
    solana_accounts: { result: [] },
  });
  // The callback throws after it has stored the wallet, since an error of the page must not keep
  // the wallet from working. refusalOf turns a promise into text, which is 'nothing' if the call
  // succeeds, so that a refusal can be compared outside the page.
  await inPage(`{
    dispatchEvent(new CustomEvent('wallet-standard:app-ready', {
      detail: { register: (wallet) => { found.push(wallet); throw new Error('The page failed'); } },
    }));
    window.wallet = found[0];
    window.features = wallet.features;
    window.stop = features['standard:events'].on('change', ({ accounts }) =>
      changes.push(accounts.map(({ address }) => address)));
    window.connect = (input) => features['standard:connect'].connect(input);
    window.input = (more) => ({ account: wallet.accounts[0], chain: 'solana:mainnet', ...more });
    window.refusalOf = (answer) => answer.then(() => 'nothing', ({ code, message, name }) => name + code + ' ' + message);
  }`);
});

test('the page finds one wallet, whose account is the same object until it changes', async () => {
  expect(await inPage('[found.length, wallet.name, wallet.chains, Object.isFrozen(wallet)]')).toEqual([
    1,
    'Wallet',
    ['solana:mainnet'],
    true,
  ]);
  // A silent connect asks for solana_accounts, whose answer is empty here, so no account appears
  // and no change is told.
  expect(await inPage('connect({ silent: true }).then(({ accounts }) => accounts)')).toEqual([]);
  expect(await changes()).toEqual([]);
  await inPage('connect().then(({ accounts }) => { window.first = accounts[0]; })');
  // This is the address that connect has just brought. The account must stay the same object, and
  // changes must not get a second entry.
  await emit('accountsChanged', [address]);
  expect(await inPage('[first === wallet.accounts[0], first.publicKey.length, first.publicKey[0]]')).toEqual([
    true,
    32,
    138,
  ]);
  expect(requests.map(({ method }) => method)).toEqual(['solana_accounts', 'solana_requestAccounts']);
  expect(await changes()).toEqual([[address]]);

  // The result tells whether the event was taken. One for another tab is not; a malformed address
  // is taken but leaves the accounts as they were.
  expect(await emit('accountsChanged', [], 'another tab')).toBe(false);
  expect(await emit('accountsChanged', ['no address'])).toBe(true);
  expect(await inPage('wallet.accounts.length')).toBe(1);
  expect(await emit('disconnect', { code: 4900 })).toBe(true);
  expect(await emit('accountsChanged', [address32('1')])).toBe(true);
  // In base58 the digit 1 stands for a zero byte, so 32 of them decode to 32 zero bytes.
  expect(await inPage('String(wallet.accounts[0].publicKey)')).toBe(Array(32).fill(0).join());
  await inPage('stop()');
  // Disconnecting has to empty the accounts in the page even if the wallet answers with an error.
  // The listener is gone by then, so changes ends at three entries.
  wallet.answers.solana_disconnect = { error: { code: 4001, message: 'gone' } };
  await inPage(`features['standard:disconnect'].disconnect()`);
  expect(await inPage('wallet.accounts')).toEqual([]);
  expect(await changes()).toEqual([[address], [], [address32('1')]]);
});

test('bytes go to the wallet and come back as they are', async () => {
  await inPage('connect()');
  // Emptied in place, because this very array goes on being filled. It drops the request that
  // connect made.
  requests.length = 0;
  const target = { address, chain: 'solana:mainnet' };
  Object.assign(wallet.answers, {
    solana_signTransaction: { result: { transaction: '/wAB' } },
    solana_signAllTransactions: { result: { transactions: ['AQ==', 'Ag=='] } },
    solana_signMessage: { result: { signature } },
    solana_signAndSendTransaction: { result: { signature } },
    solana_signIn: { result: { address, signedMessage: 'AQ==', signature } },
  });
  // Calls a feature in the page and turns each output into pairs of name and value. Bytes are cut
  // down to their length and first byte, so [3, 255] means three bytes that begin with 255. An
  // account is cut down to its address.
  const sign = (feature: string, ...inputs: string[]) =>
    inPage(
      `features['solana:${feature}'].${feature}(${inputs}).then((all) => all.map((one) => Object.entries(one)
        .map(([name, value]) => [name, value instanceof Uint8Array ? [value.length, value[0]] : value.address ?? value])))`,
    );
  expect(await sign('signTransaction', 'input({ transaction: Uint8Array.of(255, 0) })')).toEqual([
    [['signedTransaction', [3, 255]]],
  ]);
  // Bytes may come as a plain array or as an object with a length. Two transactions in one call go
  // out as a single solana_signAllTransactions, while one alone goes out as
  // solana_signTransaction.
  const both = ['input({ transaction: [1] })', 'input({ transaction: { length: 1, 0: 2 } })'];
  expect(await sign('signTransaction', ...both)).toEqual([
    [['signedTransaction', [1, 1]]],
    [['signedTransaction', [1, 2]]],
  ]);
  // The wallet answers with a signature alone, so signedMessage has to be the message as it was
  // given, whole at 200,000 bytes.
  expect(await sign('signMessage', 'input({ message: new Uint8Array(200000).fill(7) })')).toEqual([
    [
      ['signedMessage', [200_000, 7]],
      ['signature', [64, 1]],
      ['signatureType', 'ed25519'],
    ],
  ]);
  expect(await sign('signAndSendTransaction', both[0] ?? '')).toEqual([[['signature', [64, 1]]]]);
  // Only the nonce reaches the wallet: the null statement and the unknown field are left out of
  // the request.
  expect(await sign('signIn', '{ nonce: "abc", statement: null, secret: "stays" }')).toEqual([
    [
      ['account', address],
      ['signedMessage', [1, 1]],
      ['signature', [64, 1]],
      ['signatureType', 'ed25519'],
    ],
  ]);
  const message = Buffer.alloc(200_000, 7).toString('base64');
  expect(requests).toEqual([
    { method: 'solana_signTransaction', params: { transaction: '/wA=', ...target } },
    { method: 'solana_signAllTransactions', params: { transactions: ['AQ==', 'Ag=='], ...target } },
    { method: 'solana_signMessage', params: { message, address } },
    { method: 'solana_signAndSendTransaction', params: { transaction: 'AQ==', ...target } },
    { method: 'solana_signIn', params: { input: { nonce: 'abc' } } },
  ]);
});

/**
 * Holds both a transaction and a message, so that it fits each signing feature called below.
 */
const one = 'input({ transaction: [1], message: [1] })';

// Each call is pasted as code behind its feature, whose name is the text before the first bracket.
// The page script has to refuse these by itself, before a request leaves the page.
test.each<readonly [call: string, refusal: string]>([
  ['signTransaction()', '-32602 Nothing to sign'],
  ['signTransaction({ transaction: [1] })', '-32602 No account given'],
  [
    `signTransaction(${one}, input({ transaction: [1], chain: 'solana:devnet' }))`,
    '-32602 Every input must name the same account and chain',
  ],
  ['signTransaction(input({ transaction: [256] }))', '-32602 Expected bytes'],
  ['signTransaction(input({ transaction: "text" }))', '-32602 Expected bytes'],
  [`signAndSendTransaction(${one}, ${one})`, '-32602 Send one transaction at a time'],
  [`signMessage(${one}, ${one})`, '-32602 Sign one message at a time'],
  ['signIn({}, {})', '-32602 Sign in one at a time'],
  ['signIn({ nonce: 1 })', '-32602 nonce must be a string'],
  ['signIn({ resources: "all" })', '-32602 resources must be a list'],
  ['signIn({ resources: [1] })', '-32602 resources must be strings'],
])('%s asks the wallet nothing', async (call, refusal) => {
  await inPage('connect()');
  requests.length = 0;
  const feature = call.slice(0, call.indexOf('('));
  expect(await inPage(`refusalOf(features['solana:${feature}'].${call})`)).toBe(`ProviderRpcError${refusal}`);
  expect(requests).toEqual([]);
});

// An Error in the table becomes an error reply of the wallet, which must reach the page with its
// own code 4001. The other answers can't be decoded and become -32603: '0' is no base58 digit and
// '%' no base64 one.
test.each<readonly [call: string, result: unknown, refusal: string]>([
  // A signature of 63 bytes would be followed for ever.
  ['signAndSendTransaction', { signature: signature.slice(0, -2) }, '-32603 Malformed bridge response'],
  ['signMessage', { signature: '0' }, '-32603 Malformed bridge response'],
  ['signTransaction', { transaction: '%' }, '-32603 Malformed bridge response'],
  ['signTransaction', null, '-32603 Malformed bridge response'],
  ['signMessage', new Error('User rejected the request.'), '4001 User rejected the request.'],
])('%s with the answer %o', async (feature, result, refusal) => {
  await inPage('connect()');
  wallet.answers[`solana_${feature}`] =
    result instanceof Error ? { error: { code: 4001, message: result.message } } : { result };
  expect(await inPage(`refusalOf(features['solana:${feature}'].${feature}(${one}))`)).toBe(
    `ProviderRpcError${refusal}`,
  );
});
