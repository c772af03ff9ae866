import { copyFile, readdir, readFile, rm, truncate, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { EngineStarter } from '#/core/wallet/engine/engine_starter';
import type { MoneroApi } from '#/core/wallet/monero/monero_api';
import { isMoneroCacheDamage, isMoneroKeysFileDamage } from '#/core/wallet/monero/monero_damage';
import { HostEngines } from '#/platform/engines/host_engines';
import { listening } from '../../testing/listening';
import { type LocalHost, startLocalHost } from '../../testing/local_host';
import { paymentPath } from './daemon_paths';

const password = 'a password';
const path = '/support/wallet_monero_1';

let host: LocalHost;
let engine: MoneroApi;
let seed: string;
let address: string;

const fileOf = (name: string) => join(host.dataFolder, name);

async function startEngine(): Promise<MoneroApi> {
  return new EngineStarter(new HostEngines(await host.connect()), 'monero').get();
}

beforeAll(async () => {
  host = await startLocalHost();
  engine = await startEngine();
  const wallet = await engine.call('createWallet', path, password);
  seed = await engine.call('seed', wallet, '');
  address = await engine.call('address', wallet);
  await engine.call('setRefreshFromBlockHeight', wallet, 3_000_000);
  expect(await engine.call('store', wallet)).toBe(true);
});
beforeEach(async () => {
  engine = await startEngine();
});
afterAll(async () => {
  await host.stop();
  expect(host.log).toEqual([]);
});

async function open(file: string, given = password) {
  const wallet = await engine.call('openWallet', file, given);
  const error = await engine.call('errorString', wallet);
  expect(await engine.call('status', wallet)).toBe(error === '' ? 0 : 1);
  return { wallet, error };
}

test('a stored wallet opens again with all that it had', async () => {
  const { wallet } = await open(path);
  expect(seed.split(' ')).toHaveLength(25);
  expect(await engine.call('seed', wallet, '')).toBe(seed);
  expect(await engine.call('address', wallet)).toBe(address);
  expect(await engine.call('getRefreshFromBlockHeight', wallet)).toBe(3_000_000);
  expect(await engine.call('secretSpendKey', wallet)).toMatch(/^[\da-f]{64}$/);
  expect(await engine.call('daemonBlockChainHeight', wallet)).toBe(0);
  expect((await readdir(fileOf('support'))).sort()).toEqual(['wallet_monero_1', 'wallet_monero_1.keys']);
});

test('a phrase gives the same wallet elsewhere, and with an offset only together with it', async () => {
  const { wallet } = await open(path);
  const hidden = await engine.call('seed', wallet, 'an offset');
  expect(hidden).not.toBe(seed);
  const recovered = await engine.call(
    'recoveryWallet',
    '/support/recovered',
    password,
    hidden,
    5,
    'an offset',
  );
  expect(await engine.call('errorString', recovered)).toBe('');
  expect(await engine.call('address', recovered)).toBe(address);
  expect(await engine.call('getRefreshFromBlockHeight', recovered)).toBe(5);
  expect(await engine.call('seed', recovered, '')).toBe(seed);
});

test('no wallet is ever written over, and a wrong phrase leaves no files', async () => {
  const keys = await readFile(fileOf(`${path}.keys`));
  const second = await engine.call('createWallet', path, password);
  expect(await engine.call('errorString', second)).toContain('there is a wallet');
  expect(await readFile(fileOf(`${path}.keys`))).toEqual(keys);
  const wrong = await engine.call('recoveryWallet', '/support/wrong', password, `${seed} abbey`, 0, '');
  expect(await engine.call('status', wrong)).toBe(1);
  expect(await engine.call('seed', wrong, '')).toBe('');
  expect(await readdir(fileOf('support'))).not.toContain('wrong.keys');
});

test('what was not stored is saved when the page goes away', async () => {
  const copy = '/support/left';
  await copyFile(fileOf(`${path}.keys`), fileOf(`${copy}.keys`));
  await engine.call('setRefreshFromBlockHeight', (await open(copy)).wallet, 7);
  engine = await startEngine();
  expect(await engine.call('getRefreshFromBlockHeight', (await open(copy)).wallet)).toBe(7);
});

test('a wallet that was deleted does not come back when it is stored', async () => {
  const copy = '/support/deleted';
  await copyFile(fileOf(`${path}.keys`), fileOf(`${copy}.keys`));
  const { wallet } = await open(copy);
  await rm(fileOf(`${copy}.keys`));
  expect(await engine.call('store', wallet)).toBe(false);
  expect(await engine.call('errorString', wallet)).toContain('could not save');
  expect((await readdir(fileOf('support'))).filter((name) => name.startsWith('deleted'))).toEqual([]);
});

test.each<readonly [string, (copy: string) => Promise<void>, 'keys' | 'cache' | null]>([
  ['a wrong password', async () => {}, null],
  ['half a keys file', (copy) => truncate(`${copy}.keys`, 500), 'keys'],
  ['an empty keys file', (copy) => truncate(`${copy}.keys`, 0), 'keys'],
  ['no keys file', (copy) => rm(`${copy}.keys`), 'keys'],
  ['half a cache', (copy) => truncate(copy, 500), 'cache'],
  ['a cache of zeros', async (copy) => writeFile(copy, (await readFile(copy)).fill(0, 40)), 'cache'],
  ['another file as the cache', (copy) => writeFile(copy, 'something else'), 'cache'],
])('a wallet with %s does not open, and its error tells what is damaged', async (_, damage, damaged) => {
  const copy = fileOf('/support/damaged');
  await copyFile(fileOf(path), copy);
  await copyFile(fileOf(`${path}.keys`), `${copy}.keys`);
  await damage(copy);
  const { error } = await open('/support/damaged', damaged ? password : 'another');
  expect(error).not.toBe('');
  expect([isMoneroKeysFileDamage(error), isMoneroCacheDamage(error)], error).toEqual([
    damaged === 'keys',
    damaged === 'cache',
  ]);
});

test('a wallet without its cache opens', async () => {
  await copyFile(fileOf(`${path}.keys`), fileOf('/support/no_cache.keys'));
  expect((await open('/support/no_cache')).error).toBe('');
});

test('a daemon that would hide new payments counts as none', async () => {
  let info = {};
  const server = await listening(createServer((_, response) => response.end(JSON.stringify(info))));
  const { wallet } = await open(path);
  await engine.call('init', wallet, `127.0.0.1:${server.port}`);
  const heights: number[] = [];
  for (const fault of [{}, { synchronized: false }, { nettype: 'stagenet' }]) {
    info = { height: 7, nettype: 'mainnet', synchronized: true, ...fault };
    heights.push(await engine.call('daemonBlockChainHeight', wallet));
  }
  expect(heights).toEqual([7, 0, 0]);
  await server.close();
});

test('no payment that hangs at a daemon keeps the wallet from closing, nor does one at the daemon before', async () => {
  const paying = Promise.withResolvers<void>();
  const server = await listening(
    createServer(({ url }, response) => {
      if (url === paymentPath) {
        paying.resolve();
      } else {
        response.end('{"height":7}');
      }
    }),
  );
  const { wallet } = await open(path);
  await engine.call('init', wallet, `127.0.0.1:${server.port}`);
  const sending = engine.call('send', wallet, '[{"hash":"ab","hex":"cd","coins":[],"cost":1}]', false);
  await paying.promise;
  await engine.call('init', wallet, '127.0.0.1:1');
  const start = performance.now();
  await engine.call('stop', wallet);
  expect(await sending).toMatchObject({ outcome: 'unknown' });
  expect(performance.now() - start).toBeLessThan(900);
  await server.close();
});

test('addresses count on their own network only', async () => {
  const subaddress =
    '888tNkZrPN6JsEgekjMnABU4TBzc2Dt29EPAvkRxbANsAnjyPbb3iQ1YBRk1UXcdRsiKc9dhwMVgN5S9cQUiyoogDavup3H';
  const ofTestnet =
    '9yNLtGA7BnFViQeQJddHb9UaB76navDMyT8mcmxtzbPRFh4V1XBZrDh61bpH7nuD2MAXuy3yw77rVGWpAx1jS1fCEeoMycF';
  const misspelt = address.replace(/.$/, (last) => (last === 'a' ? 'b' : 'a'));
  const answers = [address, subaddress, ofTestnet, misspelt, address.slice(0, -1), '', '€'].map((each) =>
    engine.call('addressValid', each),
  );
  expect(await Promise.all(answers)).toEqual([true, true, false, false, false, false, false]);
});
