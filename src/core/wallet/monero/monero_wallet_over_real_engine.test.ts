/*
 * Takes one Monero wallet through its life with engines and files reached over a locally started
 * host. Each step builds a new wallet object, so whatever it knows must come from the files or
 * from the phrase.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { HostEngines } from '#/platform/engines/host_engines';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostLink } from '#/platform/host_link';
import { type LocalHost, startLocalHost } from '../../../../host/testing/local_host';
import { WalletException } from '../../error/exceptions';
import { MoneroEngines } from './monero_engines';
import { MoneroFfiWallet } from './monero_ffi_wallet';

const path = '/support/wallet_monero_1';

let host: LocalHost;
let link: HostLink;
let engines: MoneroEngines;

async function connect(): Promise<void> {
  // A second call within a test replaces the link and the engines but keeps the host, and with it
  // the stored files.
  link = await host.connect();
  engines = new MoneroEngines(new HostEngines(link));
}

beforeEach(async () => {
  host = await startLocalHost();
  await connect();
});
afterEach(() => host.stop());

/**
 * Reads link and engines at the time of the call, so wallets made after a new connect() use the
 * new ones.
 */
function walletAt(file: string, password = 'a password'): MoneroFfiWallet {
  return new MoneroFfiWallet(
    { path: file, password },
    {
      engines,
      files: new HostFileSystem(link),
      clock: new FakeClock(),
      nodeUrl: 'https://node.test:443',
      nodeFailover: async () => null,
      nodeHealthCheck: async () => true,
      offline: true,
    },
  );
}

test('a new wallet comes back from its files, also with a damaged cache, and from its phrase', async () => {
  const created = walletAt(path);
  const seed = await created.generate();
  const address = await created.getAddress();
  const scanStart = await created.restoreHeight();
  expect(seed.split(' ')).toHaveLength(25);
  expect(await created.validateAddress(address)).toBe(true);
  // Stored but not closed: the files as they are now must be enough for the next connection.
  await created.store();
  // The page goes without a word, and its engines with it.
  await connect();

  const reopened = walletAt(path);
  await reopened.open();
  expect(await reopened.getAddress()).toBe(address);
  expect(await reopened.restoreHeight()).toBe(scanStart);
  await reopened.close();
  await expect(walletAt(path, 'another').open()).rejects.toThrow(/invalid password/i);

  const files = new HostFileSystem(link);
  // Overwrites only the cache. The keys lie in a file of their own, from which the wallet is built
  // anew with the same address.
  await files.writeText(path, 'not a cache');
  const repaired = walletAt(path);
  await repaired.open();
  expect(await repaired.getAddress()).toBe(address);
  // The damaged cache is kept under another name, not thrown away.
  expect(await files.readText(`${path}.corrupt`)).toBe('not a cache');
  const { seed: shown, secretSpendKey } = await repaired.getKeyMaterial();
  expect(shown).toBe(seed);
  await repaired.close();

  const restored = walletAt('/support/wallet_monero_2');
  await restored.restore({ seed, passphrase: '', restoreHeight: 3_000_000 });
  expect(await restored.getAddress()).toBe(address);
  // The height that was asked for comes back unchanged, not replaced by one that the engine chose.
  expect(await restored.restoreHeight()).toBe(3_000_000);
  expect(await restored.getKeyMaterial()).toMatchObject({ secretSpendKey });
  await restored.close();
  await expect(
    walletAt('/support/wallet_monero_3').restore({ seed: 'no phrase', passphrase: '' }),
  ).rejects.toThrow(WalletException);
}, 60_000);
