/*
 * Runs the capture service against the fakes of `newSeedCapture`, which come with a keyset in
 * place, and checks the coverage states, the outbox and the log. Most tests add wallets, capture
 * them, disturb something such as a file, the keyset or the profile, and look at what a further
 * call makes of it. `app` and `log` are made anew for each test.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { secureRandom } from '../../crypto/secure_random';
import { WalletException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { WalletKeyMaterial } from '../../wallet/wallet_key_material';
import { AccountKeyset } from '../format/account_keyset';
import { SeedSkipped } from './seed_capture_result';
import { SeedCoverage } from './seed_coverage';
import { newSeedCapture, type TestSeedCapture } from './testing/new_seed_capture';

const { monero, zano } = CoinType;

let app: TestSeedCapture;
let log: string[];
beforeEach(async () => {
  log = [];
  // Keeps the error beside the message, so that the test for leaked words sees both.
  AppLogger.init(({ error = '', message }) => log.push(`${message} ${error}`));
  app = await newSeedCapture();
});
afterEach(() => {
  AppLogger.init();
});

/**
 * Fingerprints of the entries that open with the keysets at hand. A damaged or foreign entry is
 * missing here even while its file still exists.
 */
const sealed = async () => {
  const { entries } = await app.outbox.openAllWith(await app.keysets.readAll());
  return entries.map(({ fingerprint }) => fingerprint);
};

test('reads what is neither sealed nor left out, and tells how far it is', async () => {
  for (const id of ['a', 'b', 'c']) {
    await app.addEthereum(id, id);
  }
  let told = 0;
  app.capture.onSealed = () => {
    told += 1;
  };
  await app.capture.captureAll();
  expect([await app.states(), told]).toEqual([{ a: 'captured', b: 'captured', c: 'captured' }, 3]);

  // Leaves `c` out by hand, so that the next run has one skipped wallet among the sealed ones.
  await app.coverage.put(new SeedCoverage({ key: 'c', coin: 'ethereum', state: 'skipped', updatedAtMs: 1 }));
  await app.addEthereum('d', 'd');
  await app.addEngineWallet(monero, 'e');
  const progress: unknown[] = [];
  const results = await app.capture.captureAll({ onProgress: (...step) => progress.push(step) });
  // Of five wallets `a`, `b` and `c` need no reading, so progress starts from 3: the first read
  // tells 3 + 1 = 4 of 5, the second 5 of 5.
  expect([[...results.keys()], progress]).toEqual([
    ['d', 'e'],
    [
      [4, 5],
      [5, 5],
    ],
  ]);
  // `force` reads sealed wallets again, but not the skipped `c`.
  expect([...(await app.capture.captureAll({ force: true })).keys()]).toEqual(['a', 'b', 'd', 'e']);
  expect(app.registry.byId('d')?.hasPassphrase).toBe(true);
  expect(app.registry.byId('e')?.hasPassphrase).toBeNull();
});

test.each([
  ['damaged', async (path: string) => app.device.files.writeText(path, '{}')],
  ['gone', async (path: string) => app.device.files.delete(path)],
  [
    'sealed for a keyset that was thrown away',
    async () => {
      await app.keysets.delete();
      // Without any keyset nothing can be judged unopenable, so this call has to leave the entry
      // alone. Once `ks_2` is written there is a keyset to try, and the entry fails under it.
      await app.capture.dropUnopenable();
      expect(await app.outbox.list()).toHaveLength(1); // The account may still have it.
      await app.keysets.write(AccountKeyset.generate('ks_2', 2, secureRandom));
    },
  ],
])('a sealed phrase that is %s does not count as one', async (_, lose) => {
  await app.addEthereum('a');
  await app.capture.captureAll();
  const [entry] = await app.outbox.list();
  await lose(`/support/cloud_backup/outbox/${entry?.entryId}.sealed`);
  // The phrase is already unreadable here, but the coverage learns of it only through
  // `dropUnopenable`, which also removes the file.
  expect(await sealed()).toEqual([]);
  await app.capture.dropUnopenable();
  expect([await app.states(), await app.outbox.list()]).toEqual([{ a: 'notCaptured' }, []]);
  await app.capture.captureAll();
  expect([await app.states(), (await sealed()).length]).toEqual([{ a: 'captured' }, 1]);
});

test('no word of a phrase gets into the log or lies on the disk in the clear', async () => {
  await app.addEngineWallet(monero, 'a', 'abbey');
  await app.addEngineWallet(monero, 'b', 'abbey');
  await app.addEngineWallet(monero, 'c', 'abbey');
  // Stands for a restore that was cut short; it must be gone by the end as well.
  await app.device.files.writeText('/support/verify_1_0.keys', 'left by a crash');
  const prepare = app.build.prepare;
  app.build.prepare = (wallet, location) => {
    prepare(wallet, location);
    // Picks the failing call by the last letter of the path: `a` fails on opening, `b` on its
    // address, and other paths on restoring, which gives `c` its failed verification.
    const call = { a: 'open', b: 'getAddress' }[location.path.slice(-1)] ?? 'restore';
    // The message quotes the phrase on purpose. The coverage may name the type `WalletException`,
    // but nothing of this text.
    wallet.failNext(call as 'open', new WalletException('cannot parse "abbey abbey"'));
  };
  await app.capture.captureAll();
  const text = await app.device.files.readText('/support/cloud_backup/state/seed_coverage.json');
  expect(await app.coverage.all()).toMatchObject([
    { state: 'failed', reason: 'could not open the wallet: WalletException' },
    { state: 'failed', reason: 'WalletException' },
    { state: 'failed', reason: 'verification failed: WalletException' },
  ]);
  expect(`${text} ${log}`).not.toContain('abbey');
  expect((await app.device.files.list('/support')).map(({ name }) => name)).not.toContainEqual(
    expect.stringContaining('verify_'),
  );
});

test('a wallet that could not be read keeps what the backup has of it', async () => {
  await app.addEngineWallet(monero, 'a');
  await app.capture.captureAll();
  const before = await app.coverage.forWallet('a');
  // A read attempted in the middle of a session change must leave the coverage exactly as it was.
  await app.session.changeSession(() => app.capture.captureWallet('a'));
  expect(await app.coverage.forWallet('a')).toEqual(before);

  // Without the password the failure is lasting and gets recorded, yet the fingerprint stays, so
  // the phrase that was sealed before can still be found.
  await app.storage.deleteWalletPassword('a');
  await app.capture.captureWallet('a');
  expect(await app.coverage.forWallet('a')).toMatchObject({
    state: 'failed',
    reason: 'No saved unlock credentials',
    fingerprint: before?.fingerprint,
  });
});

test('wallets that a damaged list no longer names do not count as deleted', async () => {
  await app.addEthereum('a');
  await app.capture.captureAll();
  // One entry without fields makes the list damaged. `captureAll` then skips the pruning, which
  // would otherwise take `a` for deleted and archive it.
  await app.device.preferences.setString('wallet_registry_v1', '[{}]');
  await app.registry.resetForProfile();
  await app.capture.captureAll();
  expect([await app.states(), await app.coverage.archivedFingerprints()]).toEqual([
    { a: 'captured' },
    new Set(),
  ]);
});

test('a wallet without a phrase is left out for good', async () => {
  await app.addEngineWallet(monero, 'a');
  const prepare = app.build.prepare;
  app.build.prepare = (wallet, location) => {
    prepare(wallet, location);
    // Set after `prepare`, so that it replaces the key material given there.
    wallet.keyMaterial = new WalletKeyMaterial({ isWatchOnly: true });
  };
  await app.capture.captureAll();
  expect(await app.coverage.all()).toMatchObject([
    { state: 'skipped', reason: 'Watch-only wallet (no spend key)' },
  ]);
  // A skipped wallet isn't due again, so the second run reads nothing.
  expect(await app.capture.captureAll()).toEqual(new Map());
});

// `expected` names the phrase that gets sealed: `entered` is the one handed to the hook, `plain`
// the one the open wallet gives.
test.each([
  { what: 'created', passphrase: '', restorePending: false, expected: 'entered' },
  { what: 'restored with a passphrase', passphrase: 'x', restorePending: false, expected: 'plain' },
  { what: 'restored and not scanned yet', passphrase: 'x', restorePending: true, expected: 'entered' },
])('a wallet that was just $what is sealed while it is open', async (wallet) => {
  const { expected, passphrase, restorePending } = wallet;
  await app.registry.add({ id: 'a', coin: zano, displayName: 'A', createdAt: 1, restorePending });
  const open = FakeLifecycleWallet.opened(zano);
  const phraseOf = (word: string) => Array(25).fill(word).join(' ');
  open.keyMaterial = new WalletKeyMaterial({ seed: phraseOf('plain') });
  app.session.begin('a', open);
  const ready = { coin: zano, wallet: open, walletId: 'a', restoreHeight: 5 };
  await app.capture.onWalletReady({ ...ready, passphrase, seedPhrase: phraseOf('entered') });
  const { entries } = await app.outbox.openAllWith(await app.keysets.readAll());
  // The plain phrase goes with an empty passphrase; storing the entered one beside it would lead
  // to another wallet on restore.
  const secret = { seed: phraseOf(expected), passphrase: expected === 'plain' ? '' : passphrase };
  expect(entries).toMatchObject([{ secret, restoreHeight: null }]);
  // The user is working with this wallet, so the capture must not close it.
  expect([await app.states(), open.isClosed]).toEqual([{ a: 'captured' }, false]);
});

test('nothing is read without a backup, or while a decoy profile is loaded', async () => {
  await app.addEthereum('a');
  const ready = {
    coin: CoinType.ethereum,
    walletId: 'a',
    seedPhrase: '',
    passphrase: '',
    restoreHeight: null,
  };
  const tellNew = () =>
    app.capture.onWalletReady({ ...ready, wallet: FakeLifecycleWallet.opened(CoinType.ethereum) });
  // A change that has merely begun already counts as a decoy. All three calls end without an error
  // and leave the coverage empty.
  app.profile.beginChange();
  expect(await app.capture.captureAll()).toEqual(new Map());
  expect(await app.capture.captureWallet('a')).toEqual(new SeedSkipped({ reason: 'decoy' }));
  await tellNew();
  app.profile.endChange();
  expect(await app.states()).toEqual({});

  await tellNew();
  expect(await app.states()).toEqual({ a: 'captured' });
  // The wallet stays in the coverage as `notCaptured`, while the sealed files and the keysets go.
  await app.capture.disenrolLocally();
  expect([await app.states(), await app.outbox.list(), await app.keysets.readAll()]).toEqual([
    { a: 'notCaptured' },
    [],
    [],
  ]);
  // An explicit capture throws without a keyset, but the hook returns quietly, since wallets are
  // also created by people who have no backup.
  await expect(app.capture.captureAll()).rejects.toThrow('Cloud backup is not enabled');
  await tellNew();
  expect(await app.states()).toEqual({ a: 'notCaptured' });
});

test('what a crash left of a proof is deleted, and nothing else', async () => {
  const { files } = app.device;
  // The first two start with `verify_` and are swept. `verifyX` lacks the underscore, and
  // `wallet_verify_1` has the text in the middle, so both stay.
  for (const name of ['verify_1_0', 'verify_1_0.keys', 'verifyX', 'wallet_verify_1']) {
    await files.writeText(`/support/${name}`, '');
  }
  expect(await app.capture.sweepTemporaries()).toBe(2);
  expect((await files.list('/support')).map(({ name }) => name)).toEqual(['verifyX', 'wallet_verify_1']);
});
