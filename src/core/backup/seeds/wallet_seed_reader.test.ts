/*
 * Tests WalletSeedReader through the fixture: which wallets get a result, with what reason they
 * fail, and when a run ends early. Each test adds wallets, changes the session, profile, payments
 * or storage, and then compares what the local read helper makes of the results. A wallet that the
 * reader left out has no entry at all, which differs from one with a reason. Ethereum and Solana
 * stand for coins with key files, Monero and Zano for those that need an engine.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException } from '../../error/exceptions';
import { KeyFile } from '../../keystore/key_file';
import { solanaKeyFile } from '../../wallet/solana/keys/solana_key_file';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { keystoreFingerprints } from './keystore_fingerprints';
import { SeedCaptured } from './seed_capture_result';
import { newSeedCapture, type TestSeedCapture } from './testing/new_seed_capture';

const { monero, zano } = CoinType;

let app: TestSeedCapture;
beforeEach(async () => {
  // Built anew for each test, because tests overwrite hooks and change the session and the
  // profile.
  app = await newSeedCapture();
});

/** By id: whether it was captured, else why not. */
async function read(onProgress?: () => void) {
  // Passes the registry as it is at this moment, so wallets must be added before the call.
  const results = await app.seedReader.read(app.registry.all, onProgress);
  // Captured gives true, otherwise the message if the result has one, else the reason. The
  // comparisons with toEqual thus also prove that no further wallet got a result.
  return Object.fromEntries(
    [...results].map(([id, result]) => [
      id,
      result instanceof SeedCaptured || ('message' in result ? result.message : result.reason),
    ]),
  );
}

const recovering = 'The wallet is still recovering its history; try again when it finishes';

test('one wallet that cannot be read leaves the others their turn', async () => {
  await app.addEngineWallet(monero, 'lost');
  // The reader finds no password, hence no location, and settles the wallet with missing
  // credentials.
  await app.storage.deleteWalletPassword('lost');
  await app.addEngineWallet(zano, 'scanning');
  await app.registry.add({
    id: 'scanning',
    coin: zano,
    displayName: 'a',
    createdAt: 1,
    restorePending: true,
  });
  await app.addEngineWallet(zano, 'sound');
  await app.addEngineWallet(monero, 'other');
  // Kept and called first in the new hook, since the wallets still need the key material that the
  // fixture's hook gives them.
  const prepare = app.build.prepare;
  app.build.prepare = (wallet, location) => {
    prepare(wallet, location);
    if (location.path.endsWith('other')) {
      // A fixed value doesn't follow the phrase, so the address restored from the phrase can't
      // match it.
      Object.defineProperty(wallet, 'address', { value: 'another address' });
    }
  };
  expect(await read()).toEqual({
    lost: 'No saved unlock credentials',
    scanning: recovering,
    sound: true,
    other: 'The recovery phrase read from the wallet does not restore its address',
  });
});

test('while somebody pays, or before the app is unlocked, the open wallet stays open', async () => {
  await app.addEngineWallet(monero, 'a');
  await app.addEthereum('b');
  const open = FakeLifecycleWallet.opened(monero);
  // Makes the wallet the open one, so that a read which took the engine would have to close it.
  app.session.begin('a', open);
  app.payments.areUnderWay = true;
  // The read is awaited before isClosed is looked at, as array elements are evaluated in order.
  // Only 'b' has a result, because its phrase comes from a key file.
  expect([await read(), open.isClosed]).toEqual([{ b: true }, false]);

  app.payments.areUnderWay = false;
  app.session.lock();
  expect(await read()).toEqual({ b: true });
  // The generation is read after the lock, so that the PIN counts for the present one.
  app.session.recordPinEntered(app.session.lockGeneration);
  expect(await read()).toEqual({ a: true, b: true });
});

test('an engine that is in use is asked again later', async () => {
  await app.addEngineWallet(zano, 'a');
  await app.addEthereum('b');
  // The read runs to its end within the session change, so the engine is in use all the while. The
  // key file wallet isn't held up by that.
  await app.session.changeSession(async () => {
    expect(await read()).toEqual({ a: recovering, b: true });
  });
  // Rejects only the first call, which is the one for the engine wallet 'a'.
  vi.spyOn(app.repository, 'withEngineReleased').mockRejectedValueOnce(new EngineBusyException('busy'));
  expect(await read()).toEqual({ a: recovering, b: true });
});

// Three separate conditions stop a run. The last one sets a new profile id without any change
// being announced.
test.each([
  ['the app locks', () => app.session.lock()],
  ['the profile changes', () => app.profile.beginChange()],
  [
    'another profile is loaded',
    () => {
      app.profile.id = 'abcdef012345';
    },
  ],
])('once %s, it ends after the wallet in hand', async (_, happen) => {
  for (const id of ['a', 'b', 'c']) {
    await app.addEngineWallet(monero, id);
  }
  // `happen` runs as the progress callback, once the result of 'a' is stored. So 'a' stays in the
  // results, and 'b' and 'c' are not begun.
  expect(await read(happen)).toEqual({ a: true });
  // An early end must give the engine back as a full run does.
  expect(app.repository.canReleaseEngine).toBe(true);
});

test('wallets are known by their key files, the first one of those with the same phrase', async () => {
  await app.addEthereum('a');
  await app.addEthereum('b');
  await app.addEthereum('c', 'passphrase');
  await app.addEngineWallet(monero, 'd');
  await app.addEthereum('e');
  await app.storage.deleteWalletPassword('e');
  // 'b' has the phrase of 'a' and gives way to it, 'c' differs by its passphrase, 'd' has no key
  // file, and 'e' has no password to open its own.
  const ids = await keystoreFingerprints(app.seedReader, app.registry.all);
  expect([...ids.values()]).toEqual(['a', 'c']);
});

test('a key file of another account than the list shows is no backup of the wallet', async () => {
  await app.addEthereum('a');
  // The key file stays as it was. Only the address in the registry now belongs to another account.
  await app.registry.setReceiveAddress('a', '0x0000000000000000000000000000000000000001');
  expect(await read()).toEqual({ a: 'keystore derives a different account than the wallet uses' });
});

test('a path that no node has confirmed is left out, or another phone would take it for certain', async () => {
  await app.addStored(CoinType.solana, 'a');
  const password = (await app.storage.readWalletPassword('a')) ?? '';
  // Writes to the same path both times, so the two reads differ in `isPresumed` alone.
  const write = (isPresumed: boolean) => {
    const mnemonic = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
    const payload = solanaKeyFile.payloadOf({ mnemonic, passphrase: '', path: 'standard', isPresumed });
    return new KeyFile(app.device.files, solanaKeyFile).write(
      { path: '/support/wallet_a', password },
      payload,
    );
  };
  await write(true);
  expect(await read()).toEqual({ a: recovering });
  await write(false);
  expect(await read()).toEqual({ a: true });
});
