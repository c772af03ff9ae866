/*
 * Runs the provider script in a page and checks what the page sees of it: discovery, events,
 * listeners, and the answers to its requests. The tests act inside the page through inPage, push
 * events from the wallet's side through emit, and set in wallet.answers what each method gets
 * back. They count on a fresh page each: the one event before their own is connect, and the chain
 * is 0x1 again after an earlier test has changed it.
 */
import { expect, test } from 'vitest';
import { EthTabBinding } from '#/features/dapps/ethereum/eth_tab_binding';
import { openProviderPage } from './driver/open_provider_page';

const account = '0x52908400098527886E0F7030069857D2E4169EE7';

/**
 * The script collects announcements and events from the start, before a test acts. answerOf begins
 * the call inside a then, so an error thrown at once, as by a synchronous send, is caught like a
 * rejected promise. It becomes a plain list of name, code, message and data, which can be compared
 * outside the page.
 */
const wallet = openProviderPage({
  newTab: (parts) => new EthTabBinding(parts),
  handler: 'ethProviderRequest',
  emitter: '__twEthEmit',
  script: `
    window.announced = [];
    window.events = [];
    addEventListener('eip6963:announceProvider', ({ detail }) => announced.push(detail));
    for (const name of ['accountsChanged', 'chainChanged', 'connect', 'disconnect']) {
      ethereum.on(name, (payload) => events.push([name, payload]));
    }
    window.answerOf = (call) => Promise.resolve().then(call)
      .catch(({ code, data, message, name }) => [name, code, message, data]);`,
});
const { emit, inPage } = wallet;

test('pages find it by both ways, and none can put another one in its place', async () => {
  await inPage(`dispatchEvent(new Event('eip6963:requestProvider'))`);
  // In strict mode, writing to a read-only property throws. The assignment must therefore be
  // ignored without an error, while window.ethereum stays the same object. The uuid is taken out
  // of the names because it can only be checked by its form, that of a random version 4 id.
  expect(
    await inPage(`(() => {
      'use strict';
      const own = window.ethereum;
      window.ethereum = {};
      const [{ info, provider }] = announced;
      const { uuid, ...names } = info;
      return [announced.length, provider === own, window.ethereum === own, Object.isFrozen(info), uuid, names];
    })()`),
  ).toEqual([
    1,
    true,
    true,
    true,
    expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/),
    { name: 'Wallet', rdns: 'example.wallet', icon: 'data:,' },
  ]);
  expect(await inPage('events')).toEqual([['connect', { chainId: '0x1' }]]);
});

test('an account is told of once, whoever tells it first', async () => {
  wallet.answers.eth_requestAccounts = { result: [account.toLowerCase()] };
  // No account was known before, so an empty list is accepted but makes no event.
  expect(await emit('accountsChanged', [])).toBe(true);
  expect(await emit('accountsChanged', [account])).toBe(true);
  // The same account in lower case is no news: enable hands the answer on as it came, yet adds no
  // second accountsChanged.
  expect(await inPage('ethereum.enable()')).toEqual([account.toLowerCase()]);
  // With this third argument the message is turned down, and the account read next is still the
  // earlier one, in its mixed case.
  expect(await emit('accountsChanged', ['0x1'], 'another tab')).toBe(false);
  expect(await inPage('ethereum.selectedAddress')).toBe(account);
  expect(await emit('accountsChanged', [])).toBe(true);
  expect(await emit('chainChanged', '0x5')).toBe(true);
  // After connect is cut off, six steps have left three events: the account came, the account
  // went, the chain changed.
  expect(await inPage('[ethereum.selectedAddress, ethereum.chainId, events.slice(1)]')).toEqual([
    null,
    '0x5',
    [
      ['accountsChanged', [account]],
      ['accountsChanged', []],
      ['chainChanged', '0x5'],
    ],
  ]);
});

test('listeners: one that throws keeps nothing from the others, and those taken away hear nothing', async () => {
  // The braces keep these constants out of the page's globals. gone is held in a constant because
  // removeListener needs the very function that was added. A listener that is no function must
  // neither throw nor break the chain of calls.
  await inPage(`{
    const add = (name) => () => events.push(name);
    const gone = add('gone');
    ethereum.once('test', () => { throw new Error('The page failed'); });
    ethereum.once('test', add('once')).on('test', gone).on('test', 'no function').removeListener('test', gone);
    ethereum.addListener('test', add('always'));
  }`);
  // The first emit reaches the throwing listener, 'once' and 'always'. The second reaches only
  // 'always', as both once listeners are used up, and the third finds none.
  await emit('test', null);
  await emit('test', null);
  await inPage(`ethereum.removeAllListeners('test')`);
  await emit('test', null);
  expect(await inPage('events.slice(1)')).toEqual(['once', 'always', 'always']);
});

const notConnected = ['ProviderRpcError', 4100, 'Not connected', undefined];

// Each row holds the source of a call and what answerOf should make of it. An error that carries
// only data is filled up with -32603 and 'Internal error', and a BigInt fails before it is sent,
// since JSON can't hold it. With a callback, the error comes first and the result is null.
test.each<readonly [call: string, answer: unknown]>([
  [`ethereum.request({ method: 'eth_call', params: [{ to: '0x1' }] })`, '0x2a'],
  [`ethereum.request({ method: 'refused' })`, notConnected],
  [`ethereum.request({ method: 'reverted' })`, ['ProviderRpcError', -32603, 'Internal error', '0xff']],
  [
    `ethereum.request({ method: 'garbled' })`,
    ['ProviderRpcError', -32603, 'Malformed bridge response', undefined],
  ],
  [
    `ethereum.request({ method: 'lost' })`,
    ['ProviderRpcError', -32603, expect.stringContaining('gone'), undefined],
  ],
  [
    `ethereum.request({ method: 'eth_call', params: [1n] })`,
    ['ProviderRpcError', -32602, 'Request parameters are not serializable', undefined],
  ],
  ...['null', '"eth_call"', '{}'].map(
    (args) =>
      [
        `ethereum.request(${args})`,
        ['ProviderRpcError', -32600, 'Invalid request: expected {method, params}', undefined],
      ] as const,
  ),
  [`ethereum.send('eth_call', [])`, '0x2a'],
  [`ethereum.send({ id: 7, method: 'eth_chainId' })`, { id: 7, jsonrpc: '2.0', result: '0x1' }],
  [`ethereum.send({ id: 8, method: 'eth_accounts' })`, { id: 8, jsonrpc: '2.0', result: [] }],
  [
    `ethereum.send({ method: 'eth_getBalance' })`,
    ['ProviderRpcError', -32601, expect.stringContaining('Synchronous send supports only'), undefined],
  ],
  [
    `new Promise((resolve) => ethereum.sendAsync([{ id: 1, method: 'eth_call' }, { id: 2, method: 'eth_call' }],
      (...answer) => resolve(answer)))`,
    [null, [1, 2].map((id) => ({ id, jsonrpc: '2.0', result: '0x2a' }))],
  ],
  [
    `new Promise((resolve) => ethereum.send({ id: 1, method: 'refused' }, ({ code }, result) => resolve([code, result])))`,
    [4100, null],
  ],
])('%s', async (call, answer) => {
  // '{' is cut-off JSON and so no readable answer, while the Error stands for a call that fails
  // altogether; its text must reach the page.
  Object.assign(wallet.answers, {
    eth_call: { result: '0x2a' },
    refused: { error: { code: 4100, message: 'Not connected' } },
    reverted: { error: { data: '0xff' } },
    garbled: '{',
    lost: new Error('gone'),
  });
  expect(await inPage(`answerOf(() => ${call})`)).toEqual(answer);
});
