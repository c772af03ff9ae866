import { readFile } from 'node:fs/promises';
import { TronWeb } from 'tronweb';
import { expect, test } from 'vitest';
import vectors from '#/features/dapps/testing/web_app_tron.json';
import { TronTabBinding } from '#/features/dapps/tron/tron_tab_binding';
import { tronWebScript } from '#/features/dapps/tron/tron_web_bundle';
import { openProviderPage } from './driver/open_provider_page';

const [account, other] = ['TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH', 'TJRabPrwbZy45sbavfcjinPJC18kjpRTv8'];
const library = tronWebScript(await readFile('node_modules/tronweb/dist/TronWeb.js', 'utf8'));
const servers = { node: 'https://node.example', eventServer: 'https://events.example' };

const wallet = openProviderPage({
  newTab: (parts) => new TronTabBinding({ ...parts, servers, tronWebScript: library }),
  handler: 'tronProviderRequest',
  emitter: '__twTronEmit',
  script: `
    window.announced = [];
    window.events = [];
    window.messages = [];
    addEventListener('TIP6963:announceProvider', ({ detail }) => announced.push(detail));
    addEventListener('message', ({ data }) => messages.push(data));
    for (const name of ['accountsChanged', 'connect', 'disconnect']) {
      tron.on(name, (payload) => events.push([name, payload]));
    }
    window.answerOf = (call) => Promise.resolve().then(call)
      .catch(({ code, message, name }) => [name, code, message]);`,
});
const { emit, inPage } = wallet;

/** Names what the page gets: TronWeb itself can't be sent here. */
const shown = (value: string) =>
  `((found) => found && typeof found === 'object' ? found.defaultAddress?.base58 : found)(${value})`;

test('pages find it by each of its names, and their own TronWeb stays theirs', async () => {
  await inPage(`dispatchEvent(new Event('TIP6963:requestProvider'))`);
  expect(
    await inPage(`(() => {
      'use strict';
      const own = [tron, tronLink];
      window.tron = window.tronLink = {};
      window.tronWeb = 'of the page';
      const [{ info, provider }] = announced;
      const { uuid, ...names } = info;
      return [provider === tron, own[0] === tron, own[1] === tronLink, tronWeb, typeof TronWeb, '__twTronWeb' in window, uuid, names];
    })()`),
  ).toEqual([
    true,
    true,
    true,
    'of the page',
    'undefined',
    false,
    expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/),
    { name: 'Wallet', rdns: 'example.wallet', icon: 'data:,' },
  ]);
  expect(await inPage('events')).toEqual([['connect', { chainId: '0x2b6653dc' }]]);
  const node = {
    fullNode: servers.node,
    solidityNode: servers.node,
    eventServer: servers.eventServer,
    chain: '_',
    chainId: '0x2b6653dc',
  };
  const message = { action: 'setNode', isTronLink: true, data: { node, connectNode: node } };
  expect(await inPage('messages')).toEqual([{ isTronLink: true, message }]);
});

test('older pages may call their own variables so too', async () => {
  const read = await inPage(`(() => {
    const script = document.createElement('script');
    script.textContent = "const tron = window.tron; let tronWeb = 'own'; document.title = tron.isTronLink + tronWeb";
    document.head.append(script);
    return document.title;
  })()`);
  expect(read).toBe('trueown');
});

test('an account is told of once, with a TronWeb of its own; without one the page has its own again', async () => {
  const state = () =>
    inPage(`[${['tron.tronWeb', 'tronLink.tronWeb', 'tronWeb'].map(shown)}, tronLink.ready]`);
  await inPage(`window.tronWeb = 'of the page'`);
  wallet.answers.tron_requestAccounts = { result: [account] };
  expect(await inPage(`tron.request({ method: 'tron_requestAccounts' })`)).toEqual([account]);
  expect(await emit('accountsChanged', [account])).toBe(true);
  expect(await state()).toEqual([account, account, account, true]);
  expect(await emit('accountsChanged', [other], 'another tab')).toBe(false);
  await emit('accountsChanged', [other]);
  expect(await state()).toEqual([other, other, other, true]);
  await inPage('window.kept = tronWeb');
  await emit('disconnect', { code: 4900, message: 'Gone' });
  expect(await state()).toEqual([false, false, 'of the page', false]);
  expect(await inPage('[kept.ready, kept.defaultAddress]')).toEqual([false, { hex: false, base58: false }]);
  expect(await inPage('events.slice(1)')).toEqual([
    ['accountsChanged', [account]],
    ['accountsChanged', [other]],
    ['accountsChanged', []],
    ['disconnect', { code: 4900, message: 'Gone' }],
  ]);
  expect(
    await inPage('messages.slice(1).map(({ message }) => [message.action, message.data?.address])'),
  ).toEqual([
    ['setAccount', account],
    ['accountsChanged', account],
    ['connect', undefined],
    ['setAccount', other],
    ['accountsChanged', other],
    ['setAccount', false],
    ['accountsChanged', false],
    ['disconnect', undefined],
  ]);
});

test('older pages connect by another way, which never fails', async () => {
  const answers = [
    [{ error: { code: 4001 } }, { code: 4001, message: 'User rejected the request.' }],
    [
      { error: { code: -32002 } },
      { code: 4000, message: 'A connection request from this site is already open.' },
    ],
    [{ error: { code: 4900 } }, ''],
    [{ result: [account] }, { code: 200, message: 'User allowed the request.' }],
  ] as const;
  for (const [answer, read] of answers) {
    wallet.answers.tron_requestAccounts = answer;
    expect(await inPage(`tronLink.request({ method: 'tron_requestAccounts' })`)).toEqual(read);
  }
  wallet.answers.other = { error: { code: 4200 } };
  expect(await inPage(`answerOf(() => tronLink.request({ method: 'other' }))`)).toEqual([
    'ProviderRpcError',
    4200,
    'Internal error',
  ]);
});

const [payment] = vectors.transactions.map(({ transaction }) => transaction);

test('the wallet signs a transaction as it is when the page asks', async () => {
  Object.assign(wallet.answers, { tron_signTransaction: { result: 'c0ffee' } });
  await emit('accountsChanged', [account]);
  for (const sign of ['sign', 'signTransaction']) {
    const signed = inPage(`(() => {
      const transaction = ${JSON.stringify(payment)};
      const signed = tronWeb.trx.${sign}(transaction);
      transaction.txID = 'changed';
      return signed;
    })()`);
    expect(await signed).toEqual({ ...payment, signature: ['c0ffee'] });
  }
  expect(wallet.requests).toEqual(Array(2).fill({ method: 'tron_signTransaction', params: [payment] }));
});

test('whatever else a TronWeb signs, it asks the wallet', async () => {
  const calls = [
    [`sign('Hello')`, 'tron_signMessage', ['Hello']],
    [`signMessage('Hello')`, 'tron_signMessage', ['Hello']],
    [`sign({ txID: '1' }, undefined, true, true)`, 'tron_multiSign', [{ txID: '1' }]],
    [`multiSign({ txID: '1' }, undefined, 2)`, 'tron_multiSign', [{ txID: '1' }, 2]],
    [`multiSign({ txID: '1' })`, 'tron_multiSign', [{ txID: '1' }, 0]],
    [`signMessageV2('Hello')`, 'tron_signMessageV2', ['Hello']],
    [`signMessageV2(Uint8Array.of(1, 255))`, 'tron_signMessageV2', [[1, 255]]],
    [`_signTypedData({}, { a: 1 }, { b: 2 })`, 'tron_signTypedData', [{}, { a: 1 }, { b: 2 }]],
    [`signTypedData({}, {}, {})`, 'tron_signTypedData', [{}, {}, {}]],
  ] as const;
  await emit('accountsChanged', [account]);
  for (const [call, method] of calls) {
    wallet.answers[method] = { result: 'c0ffee' };
    expect(await inPage(`tronWeb.trx.${call}`), call).toBe('c0ffee');
  }
  expect(wallet.requests).toEqual(calls.map(([, method, params]) => ({ method, params })));
});

test('what is no new transaction never reaches the wallet, and keys of the page sign in the page', async () => {
  await emit('accountsChanged', [account]);
  const answer = (call: string) => inPage(`answerOf(() => tronWeb.trx.${call})`);
  expect(await answer('sign([])')).toEqual(['Error', undefined, 'Invalid transaction provided']);
  expect(await answer(`sign({ signature: ['ab'] })`)).toEqual([
    'Error',
    undefined,
    'Transaction is already signed',
  ]);
  const key = '7'.repeat(64);
  const signature = new TronWeb({ fullHost: servers.node }).trx.signMessageV2('Hello', key);
  expect(await answer(`signMessageV2('Hello', '${key}')`)).toBe(signature);
  await inPage(`tronWeb.setPrivateKey('${key}')`);
  expect(await answer(`signMessageV2('Hello')`)).toBe(signature);
  expect(wallet.requests).toEqual([]);
});
