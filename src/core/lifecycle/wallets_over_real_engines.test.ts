/*
 * Runs the wallet lifecycle end to end on the engines and files of a locally started host, while
 * the rest of the device is fake. Each test gets its own host and a freshly filled service
 * locator, from which the operations are looked up by token. The address is the proof of identity:
 * `create` returns it with the phrase, and later steps compare it with that of the wallet which
 * the session has open. One test leads wallets through their whole life, the other crashes engines
 * and tries a wrong phrase.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { FakeSockets } from '#/platform/sockets/fake_sockets';
import { SocketFailure } from '#/platform/sockets/sockets';
import { sl } from '#/toolkit/locator';
import { type LocalHost, startLocalHost } from '../../../host/testing/local_host';
import { CoinType } from '../coins/coin_type';
import { valueOr } from '../error/result';
import { nodeSelectionServiceToken } from '../nodes/node_selection_service';
import { walletRegistryToken } from '../registry/wallet_registry';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { walletFactoryToken } from '../wallet/lifecycle_wallet';
import { FailedSyncStatus } from '../wallet/sync_status';
import { createWalletToken } from './add/create_wallet';
import { CreateWalletParams } from './add/create_wallet_params';
import { DetachedRestoreDone, detachedWalletRestorerToken } from './add/detached_wallet_restorer';
import { newWalletIdentity } from './add/new_wallet_identity';
import { restoreWalletToken } from './add/restore_wallet';
import { RestoreWalletParams } from './add/restore_wallet_params';
import { engineLeaseToken } from './lend/engine_lease';
import { deleteWalletToken } from './remove/delete_wallet';
import { switchActiveWalletToken } from './switch/switch_active_wallet';
import { crashEngine } from './testing/crash_engine';

let host: LocalHost;
beforeEach(async () => {
  host = await startLocalHost();
  const link = await host.connect();
  // Code that connects through these sockets meets a failure, not a server.
  const sockets = new FakeSockets(() => {
    throw new SocketFailure('socket', 'there is no network');
  });
  // Fills the locator that each later `sl.get` relies on; the link has to exist first, because
  // engines and files both run over it.
  await init(createFakeDevice({ engines: new HostEngines(link), files: new HostFileSystem(link), sockets }));
  sl.registerOnce(initPageServices);
  const nodes = sl.get(nodeSelectionServiceToken);
  // Normally nothing listens on port 1 of the own machine, so a Monero wallet that uses this node
  // finds no server.
  const nowhere = await nodes.addCustomNode(CoinType.monero, '127.0.0.1:1');
  if (nowhere) {
    await nodes.selectNode(nowhere);
  }
});
afterEach(async () => {
  // The order matters: locking comes before `pendingCloses` is read, the closes are awaited while
  // the host still runs, and the locator is reset last because the steps before look things up in
  // it.
  sl.get(walletSessionManagerToken).lock();
  await sl.get(walletSessionManagerToken).pendingCloses;
  await host.stop();
  sl.reset();
});

/**
 * The fixed clock lets a test choose the moment that goes into the identity: 1 for creating, 2 for
 * restoring from a typed phrase.
 */
const identity = (coin: CoinType, now: number) =>
  newWalletIdentity(coin, sl.get(walletRegistryToken), { now: () => now });

/**
 * Leaves the new wallet open in the session, which is where `openAddress` reads from.
 */
async function create(coin: CoinType, pin: string | null) {
  const params = new CreateWalletParams({ ...identity(coin, 1), pin });
  const phrase = valueOr(await sl.get(createWalletToken).call(params), '');
  const address = await openAddress();
  expect(sl.get(walletRegistryToken).byId(params.walletId)?.receiveAddress).toBe(address);
  return { id: params.walletId, phrase, address };
}

/** As another wallet with the same phrase. */
function restoreDetached(id: string, seedPhrase: string, expectedAddress: string) {
  // The copy's id is the original's with a 0 appended, so both can be registered at once and the
  // test can work out one from the other. The original must still be registered, as its coin is
  // read from there.
  return sl.get(detachedWalletRestorerToken).restoreDetached({
    coin: sl.get(walletRegistryToken).byId(id)?.coin ?? CoinType.zano,
    walletId: `${id}0`,
    seedPhrase,
    passphrase: '',
    displayName: 'Savings',
    nameSetByUser: true,
    createdAt: 10,
    expectedAddress,
    restoreHeight: 3_000_000,
    derivation: {},
    pin: null,
  });
}

/**
 * Gives plain undefined when no wallet is open; callers `await` either way.
 */
function openAddress(): Promise<string> | undefined {
  return sl.get(walletSessionManagerToken).wallet?.getAddress();
}

test('wallets of two chains are created, switched, lent, deleted and restored to the same addresses', async () => {
  const zano = await create(CoinType.zano, '123456');
  const monero = await create(CoinType.monero, null);

  // Monero was created last and is open, so this switch crosses chains.
  const toZano = await sl.get(switchActiveWalletToken).call(zano.id);
  expect([toZano.ok, await openAddress()]).toEqual([true, zano.address]);
  // Borrows the engine for a Zano wallet while the session's own is a Zano wallet too. The `true`
  // shows that the callback ran to its end, and the address check after it that the session has
  // its wallet back.
  const isEngineFree = await sl.get(engineLeaseToken).withEngineReleased(async () => {
    const location = { coin: CoinType.zano, path: '/support/borrowed', password: 'a password' };
    const wallet = await sl.get(walletFactoryToken)(location);
    await wallet.generate();
    await wallet.close();
    return true;
  });
  expect([isEngineFree, await openAddress()]).toEqual([true, zano.address]);

  const created = [zano, monero];
  const outcomes = await sl.get(engineLeaseToken).withEngineReleased(async () => {
    const outcomes = [];
    // Each restore is awaited before the next starts, so two never compete for an engine.
    for (const { address, id, phrase } of created) {
      outcomes.push(await restoreDetached(id, phrase, address ?? ''));
    }
    return outcomes;
  });
  expect(outcomes).toEqual(created.map(({ id }) => new DetachedRestoreDone({ walletId: `${id}0` })));
  // The outcomes above carry only ids; opening each copy shows that its phrase led to the same
  // address.
  for (const { address, id } of created) {
    expect(await sl.get(switchActiveWalletToken).call(`${id}0`)).toMatchObject({ ok: true });
    expect(await openAddress()).toBe(address);
  }

  // Covers the created wallets and their copies, so that the restores below start from an empty
  // registry.
  for (const { id } of sl.get(walletRegistryToken).all) {
    expect(await sl.get(deleteWalletToken).call(id)).toMatchObject({ ok: true });
  }
  expect(sl.get(walletRegistryToken).all).toEqual([]);
  // `as const` keeps each entry a pair of coin and wallet, which the destructuring needs.
  for (const [coin, { phrase, address }] of [
    [CoinType.zano, zano],
    [CoinType.monero, monero],
  ] as const) {
    // The PIN and the time differ from those at creation, yet the address must come out the same.
    const params = { ...identity(coin, 2), seedPhrase: phrase, pin: '654321', passphrase: '' };
    const restored = await sl
      .get(restoreWalletToken)
      .call(new RestoreWalletParams({ ...params, restoreHeight: 3_000_000 }));
    expect([restored.ok, await openAddress()]).toEqual([true, address]);
  }
}, 60_000);

test.skipIf(process.platform === 'win32')(
  'a wallet whose engine crashed is opened anew, and a mistyped phrase leaves it open',
  async () => {
    const wallets = [await create(CoinType.zano, '123456'), await create(CoinType.monero, null)];
    const session = sl.get(walletSessionManagerToken);
    for (const { id, address } of wallets) {
      await sl.get(switchActiveWalletToken).call(id);
      // Kept because the session will hold another object after the reopening, and the two are
      // compared.
      const stopped = session.wallet;
      await crashEngine(stopped?.coin);
      // The crash reaches the status with a delay, hence the polling, whose 20 seconds fit into
      // the 60 of the test.
      await expect
        .poll(() => stopped?.currentSyncStatus, { timeout: 20_000 })
        .toBeInstanceOf(FailedSyncStatus);
      // The id is already the active one, but switching to it must still replace the dead wallet:
      // same address, different object.
      expect(await sl.get(switchActiveWalletToken).call(id)).toMatchObject({ ok: true });
      expect([await openAddress(), session.wallet === stopped]).toEqual([address, false]);
    }
    // Taken before the failing restores, so that the checks can ask for the very same object,
    // still open.
    const { wallet } = session;
    for (const coin of [CoinType.zano, CoinType.monero]) {
      // Each repeat brings its own blank, which makes 25 words in all, as many as a Monero phrase
      // has.
      const phrase = { seedPhrase: `${'abbey '.repeat(24)}zoom`, passphrase: '', restoreHeight: null };
      const params = new RestoreWalletParams({ ...identity(coin, 2), ...phrase, pin: null });
      expect(await sl.get(restoreWalletToken).call(params)).toMatchObject({ ok: false });
      expect([session.wallet === wallet, wallet?.isClosed]).toEqual([true, false]);
    }
  },
  60_000,
);
