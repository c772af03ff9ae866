/*
 * Runs the creation and restoring of wallets through the repository of a test app, whose device,
 * nodes and wallets are fakes. Each test sets what fails or takes long, starts an add, lets the
 * fake clock run, and then compares the places that must agree: session, registry, secret store,
 * preferences and the wallets that were built. The hook `app.build.prepare` gets at a wallet
 * before the repository uses it, so it has to be set before the add starts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException, WalletException } from '../../error/exceptions';
import { WalletFailure } from '../../error/failures';
import { RestoreDiscoveryException, RestoreDiscoveryFailure } from '../../error/restore_discovery';
import { fail, ok } from '../../error/result';
import { AppLogger } from '../../utils/logger';
import { newWalletLife } from '../testing/new_wallet_life';
import { CreateWalletParams } from './create_wallet_params';
import { RestoreWalletParams } from './restore_wallet_params';

let app: ReturnType<typeof newWalletLife>;
let log: string[];

beforeEach(() => {
  vi.useFakeTimers();
  log = [];
  // The error is written into the line too, so that a test can look for words of the phrase in it.
  AppLogger.init(({ message, error }) => log.push(error === undefined ? message : `${message} ${error}`));
  app = newWalletLife();
});
afterEach(() => {
  vi.useRealTimers();
  AppLogger.init();
});

/**
 * The id comes from the coin and the time of creation, so `creation()` always stands for `zano_5`.
 * Two calls for one coin therefore mean the same wallet.
 */
const creation = (coin = CoinType.zano, pin: string | null = '123456') =>
  new CreateWalletParams({ coin, pin, walletId: `${coin.name}_5`, displayName: 'Savings', createdAt: 5 });
const restoration = (coin: CoinType, passphrase = '') =>
  new RestoreWalletParams({ ...creation(coin), seedPhrase: 'secret words', passphrase, restoreHeight: 9 });
const busy = new EngineBusyException('busy');

/**
 * Waits inside the app don't pass by themselves under fake timers. Awaiting the work without
 * running them first could hang.
 */
async function settled<T>(work: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return work;
}

test('the first wallet brings the PIN, and those who follow the session find its record', async () => {
  const seenRecords: unknown[] = [];
  // Looks up the record at the moment of the notice. If the session changed before the wallet was
  // registered, `undefined` would be in the list.
  app.session.addListener(() => seenRecords.push(app.registry.byId(app.session.walletId ?? '')?.id));
  expect(await settled(app.repository.createWallet(creation(CoinType.zano, '123456')))).toEqual(
    ok('fake seed phrase'),
  );
  expect(seenRecords).toEqual(['zano_5']);
  const [wallet] = app.wallets;
  // The wallet is stored before it starts to sync, and both come before its address is asked for.
  expect(wallet?.calls.map(([name]) => name)).toEqual(['generate', 'store', 'startSync', 'getAddress']);
  expect(app.session.wallet).toBe(wallet);
  expect(app.session.unlockedWith).toBe('pin');
  expect(app.registry.byId('zano_5')).toMatchObject({
    displayName: 'Savings',
    createdAt: 5,
    receiveAddress: 'zano-address',
    backupConfirmed: false,
    restorePending: false,
    hasPassphrase: false,
  });
  const { secrets } = app.device.secretStore;
  expect(secrets.get('pin_hash_primary')).toBe('hash of 123456');
  expect(secrets.get('wallet_coin_zano_5')).toBe('zano');
  expect(secrets.get('wallet_file_zano_5')).toMatch(/\/wallet_zano_5$/);
  // The length of 32 bytes in base64url with padding.
  expect(secrets.get('wallet_password_zano_5')).toHaveLength(44);
  expect(app.happened).toEqual(['filled the PIN slots']);
  expect(app.device.preferences.getString('active_wallet_id')).toBe('zano_5');
  expect(app.captured).toMatchObject([{ seedPhrase: 'fake seed phrase', walletId: 'zano_5' }]);
  // The durations vary, but the names of the steps and their order are fixed.
  expect(log.at(-1)).toMatch(
    /^perf\.create coin=zano first=true close=\d+ pick=\d+ generate=\d+ store=\d+ pin=\d+ slots=\d+ keychain=\d+ address=\d+ register=\d+ capture=\d+ total=\d+ms$/,
  );

  // A PIN is stored already, so `654321` must not replace it. The first wallet is closed when the
  // second one takes its place.
  await settled(app.repository.createWallet(creation(CoinType.monero, '654321')));
  expect(wallet?.isClosed).toBe(true);
  expect(secrets.get('pin_hash_primary')).toBe('hash of 123456');
});

// Adding a wallet to an app that has a PIN does not count as entering it. Without that entry
// `monero_5` is active in memory while the preference still says `zano_1`, so the next start would
// go back to the old wallet. After the PIN was entered, the preference follows.
test.each([
  ['nothing', true, 'zano_1'],
  ['pin', false, 'monero_5'],
] as const)('unlocked with %s: whether a further wallet is active for this run only', async (...row) => {
  const [unlockedWith, , stored] = row;
  await app.addStored(CoinType.zano);
  await app.activeWallet.write('zano_1');
  // Makes the app one that has a PIN already; otherwise the new wallet would bring its own, as in
  // the test of the first wallet.
  app.device.secretStore.secrets.set('pin_hash_primary', 'record');
  if (unlockedWith === 'pin') {
    app.session.recordPinEntered(app.session.lockGeneration);
  }
  await settled(app.repository.createWallet(creation(CoinType.monero, '123456')));
  expect(app.session.unlockedWith).toBe(unlockedWith);
  expect(app.activeWallet.activeWalletId).toBe('monero_5');
  expect(app.device.preferences.getString('active_wallet_id')).toBe(stored);
});

// `restorePending` depends on the coin and `hasPassphrase` on whether the passphrase is empty. The
// backup counts as confirmed in all rows, unlike for a created wallet, since the person has just
// typed the phrase.
test.each([
  [CoinType.zano, 'word', { restorePending: true, hasPassphrase: true }],
  [CoinType.monero, '', { restorePending: true, hasPassphrase: false }],
  [CoinType.bitcoin, '', { restorePending: false, hasPassphrase: false }],
])('the record of a restored wallet of %s', async (coin, passphrase, record) => {
  expect(await settled(app.repository.restoreWallet(restoration(coin, passphrase)))).toEqual(ok());
  expect(app.registry.byId(`${coin.name}_5`)).toMatchObject({ ...record, backupConfirmed: true });
  expect(app.wallets[0]?.calls[0]).toEqual([
    'restore',
    { seed: 'secret words', passphrase, restoreHeight: 9 },
  ]);
  expect(app.captured).toMatchObject([{ passphrase, restoreHeight: 9, seedPhrase: 'secret words' }]);
});

// The first two errors have failures of their own. The third is a plain `WalletException` whose
// text quotes the phrase, so the person gets a general message instead of that text.
test.each([
  [
    busy,
    new WalletFailure(
      'The wallet switch is still stopping the previous scan. Your funds are safe. Please try again in a moment.',
    ),
  ],
  [new RestoreDiscoveryException('no answer'), new RestoreDiscoveryFailure('no answer')],
  [
    new WalletException('bad word "secret"'),
    new WalletFailure("Couldn't restore your wallet. Please try again."),
  ],
])(
  'a restore that fails with %s closes its wallet and logs no word of the phrase',
  async (error, failure) => {
    app.build.prepare = (wallet) => wallet.failNext('restore', error);
    expect(await settled(app.repository.restoreWallet(restoration(CoinType.monero)))).toEqual(fail(failure));
    expect(app.wallets[0]?.isClosed).toBe(true);
    expect(app.registry.all).toEqual([]);
    // `secret` is in the seed phrase and also in the third error, so this fails if either gets
    // into the log.
    expect(log.join()).not.toContain('secret');
  },
);

// The last column tells whether the open wallet can stay open during the attempt. Two Zano wallets
// can't be open together, so there the old one has to be closed first and opened again after the
// failure.
test.each([
  [CoinType.monero, CoinType.monero, true],
  [CoinType.zano, CoinType.monero, true],
  // The engine has no room for two wallets.
  [CoinType.zano, CoinType.zano, false],
])(
  'after a failed add the open %s wallet is open as before; while a %s wallet is tried it stays: %s',
  async (open, added, stays) => {
    const id = await app.addStored(open);
    await app.activeWallet.write(id);
    app.session.recordPinEntered(app.session.lockGeneration);
    await settled(app.repository.switchToWallet(id));
    const [before] = app.wallets;
    app.build.prepare = (wallet) => wallet.failNext('restore', new WalletException('bad word'));
    expect((await settled(app.repository.restoreWallet(restoration(added)))).ok).toBe(false);
    // In both cases the session ends on the old id. If the wallet stayed, it is the same object
    // and still open; if not, the old object is closed and a new one has taken its place.
    expect([app.session.walletId, app.session.wallet === before, before?.isClosed]).toEqual([
      id,
      stays,
      !stays,
    ]);
  },
);

test('nothing stays of a first wallet that fails late, its PIN included', async () => {
  const { preferences, secretStore, files } = app.device;
  // Only the registry fails to be stored. By then the wallet has been built and secrets may have
  // been written, so there is something to take back.
  preferences.fail = (key) => (key === 'wallet_registry_v1' ? new Error('ENOSPC: no space left') : null);
  // The fake wallet's file is written by hand, so that the empty folder below proves a deletion.
  app.build.prepare = (_, { path }) => void files.writeText(path, 'wallet');
  const first = await settled(app.repository.createWallet(creation(CoinType.zano, '111111')));
  expect(first).toEqual(fail(new WalletFailure('The disk is full. Free some space, then try again.')));
  expect([app.session.wallet, app.session.unlockedWith]).toEqual([null, 'nothing']);
  expect(app.wallets[0]?.isClosed).toBe(true);
  expect([await files.list('/support'), [...secretStore.secrets.keys()]]).toEqual([[], []]);

  preferences.fail = () => null;
  // Shows that the first PIN is gone for good: a PIN that was left behind would be kept, as for
  // any further wallet, and `222222` would not be stored.
  expect((await settled(app.repository.createWallet(creation(CoinType.zano, '222222')))).ok).toBe(true);
  expect(secretStore.secrets.get('pin_hash_primary')).toBe('hash of 222222');
});

// The failing write is the one that notes the active wallet, when the wallet itself is already
// registered. Losing that note must not cost the wallet, so the add succeeds and the id is kept in
// memory.
test('a wallet that stands is kept, whatever can not be stored after that', async () => {
  app.device.preferences.fail = (key) => (key === 'active_wallet_id' ? new Error('disk full') : null);
  expect((await settled(app.repository.createWallet(creation()))).ok).toBe(true);
  expect([app.session.walletId, app.activeWallet.activeWalletId]).toEqual(['zano_5', 'zano_5']);
});

test('no wallet is made that no PIN could open, and none waits for ever for its engine', async () => {
  const withoutPin = await settled(app.repository.createWallet(creation(CoinType.zano, null)));
  expect(withoutPin.ok).toBe(false);
  // Set after the first attempt, so only the second wallet hangs. Its `store` is held, and the add
  // can end only because a timer gives up on it.
  app.build.prepare = (wallet) => wallet.holdNext('store');
  const stuck = await settled(app.repository.createWallet(creation()));
  expect(stuck.ok).toBe(false);
  // Both attempts had built a wallet before they failed, and both must close it.
  expect(app.wallets.map(({ isClosed }) => isClosed)).toEqual([true, true]);
  // `isChanging` has to be false again, or the session would still count as being in the middle of
  // a change.
  expect([app.registry.all, app.session.wallet, app.session.isChanging]).toEqual([[], null, false]);
});

test('the app locks while a wallet is made: it stays for the unlock, and no second try replaces it', async () => {
  app.build.prepare = (wallet) => wallet.delayEach('generate', 1_000);
  const creating = app.repository.createWallet(creation(CoinType.zano, '123456'));
  // Half of the 1,000 ms that `generate` takes, so the lock falls into the middle of the creation.
  await vi.advanceTimersByTimeAsync(500);
  app.session.lock();
  const locked = fail(new WalletFailure('The app locked before the wallet opened. Unlock it to continue.'));
  expect(await settled(creating)).toEqual(locked);
  expect([app.session.wallet, app.wallets[0]?.isClosed]).toEqual([null, true]);
  // The add reports a failure, yet the wallet is registered and active, so the unlock can open it.
  // Only the open object is closed.
  expect(app.registry.byId('zano_5')).not.toBeNull();
  expect(app.activeWallet.activeWalletId).toBe('zano_5');
  const password = app.device.secretStore.secrets.get('wallet_password_zano_5');
  expect(await settled(app.repository.createWallet(creation(CoinType.zano, '123456')))).toEqual(locked);
  // The second try has the same id. A new password under it would no longer fit the wallet that
  // the first try stored, so the try must end before it writes a password or builds a wallet.
  expect(app.device.secretStore.secrets.get('wallet_password_zano_5')).toBe(password);
  expect(app.wallets).toHaveLength(1);
});

// A new Zano wallet and a restored Monero one wait 500 ms for the pick, a restored Zano one 7,000
// ms. The last column tells whether the wallet takes a node that is found after it was built.
test.each([
  ['a new Zano wallet', 500, () => app.repository.createWallet(creation()), true],
  ['a restored Zano wallet', 7_000, () => app.repository.restoreWallet(restoration(CoinType.zano)), false],
  ['a restored Monero wallet', 500, () => app.repository.restoreWallet(restoration(CoinType.monero)), true],
])('%s waits %d ms for a node pick, and what it finds later', async (_, waitMs, add, follows) => {
  // Nothing can resolve this promise, so only the time limit ends the wait.
  app.nodes.pendingAutoPick = Promise.withResolvers<void>().promise;
  // Keeps the add busy after the wallet is built, which leaves time to move the node while it
  // still runs.
  app.build.prepare = (wallet) => wallet.delayEach('store', 1_000);
  const adding = add();
  // One millisecond short of the limit no wallet may exist; the next millisecond builds it.
  // Together the two steps pin the limit exactly.
  await vi.advanceTimersByTimeAsync(waitMs - 1);
  expect(app.wallets).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(app.wallets).toHaveLength(1);
  const [wallet] = app.wallets;
  if (wallet) {
    app.nodes.move(wallet.coin, 'faster.test:443');
  }
  await vi.runAllTimersAsync();
  expect((await adding).ok).toBe(true);
  // The restored Zano wallet does not follow the move, so its node is still null at the end.
  expect(wallet?.node?.address ?? null).toEqual(follows ? expect.stringContaining('faster.test:443') : null);
});
