/*
 * Takes phrases from creation to restore on the engines of a local host, with a fake device and no
 * network. It makes a wallet of each chain, has their phrases sealed into the outbox, opens them
 * and restores each as a second wallet. The services come from the locator `sl`, which is filled
 * before the test and emptied after it.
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
import { type LocalHost, startLocalHost } from '../../../../host/testing/local_host';
import { CoinType } from '../../coins/coin_type';
import { secureRandom } from '../../crypto/secure_random';
import { valueOr } from '../../error/result';
import { createWalletToken } from '../../lifecycle/add/create_wallet';
import { CreateWalletParams } from '../../lifecycle/add/create_wallet_params';
import {
  DetachedRestoreDone,
  detachedWalletRestorerToken,
} from '../../lifecycle/add/detached_wallet_restorer';
import { newWalletIdentity } from '../../lifecycle/add/new_wallet_identity';
import { engineLeaseToken } from '../../lifecycle/lend/engine_lease';
import { walletRegistryToken } from '../../registry/wallet_registry';
import { walletSessionManagerToken } from '../../session/wallet_session_manager';
import { AccountKeyset } from '../format/account_keyset';
import { SeedRecord } from '../format/seeds/seed_record';
import { backupKeysetStoreToken } from './backup_keyset_store';
import { initSeedCapture } from './init_seed_capture';
import { SeedCaptured } from './seed_capture_result';
import { seedCaptureServiceToken } from './seed_capture_service_token';
import { seedOutboxToken } from './seed_outbox';

let host: LocalHost;
let files: HostFileSystem;
beforeEach(async () => {
  host = await startLocalHost();
  // Engines and files share this link, so both work on the same host.
  const link = await host.connect();
  files = new HostFileSystem(link);
  // Each attempt to open a socket fails, so creating, verifying and restoring have to work
  // offline.
  const sockets = new FakeSockets(() => {
    throw new SocketFailure('socket', 'there is no network');
  });
  await init(createFakeDevice({ engines: new HostEngines(link), files, sockets }));
  sl.registerOnce(initPageServices);
  sl.registerOnce(initSeedCapture);
});
afterEach(async () => {
  // Locking only starts the closing of wallets. The closes are awaited before the host stops, as
  // the engines run there, and `sl` is reset last because the lines above still ask it for
  // services.
  sl.get(walletSessionManagerToken).lock();
  await sl.get(walletSessionManagerToken).pendingCloses;
  await host.stop();
  sl.reset();
});

/**
 * Gives the new wallet's phrase. A failure doesn't throw here: it gives the fallback and shows up
 * when the phrases are compared.
 */
async function create(coin: CoinType): Promise<string> {
  const registry = sl.get(walletRegistryToken);
  const identity = newWalletIdentity(coin, registry, { now: () => 1 });
  // Only the first wallet brings a PIN; the later ones are added with null.
  const pin = registry.all.length === 0 ? '123456' : null;
  return valueOr(await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin })), '');
}

test('the phrases of all chains are sealed, and each brings its wallet back', async () => {
  const phrases = new Map<string, string>();
  // Monero is kept for later: these wallets are made while no keyset is stored, so their phrases
  // stay unsealed for now.
  for (const coin of CoinType.values.filter((coin) => coin !== CoinType.monero)) {
    phrases.set(coin.name, await create(coin));
  }
  const keyset = AccountKeyset.generate('ks_1', 1, secureRandom);
  await sl.get(backupKeysetStoreToken).write(keyset);
  const outbox = sl.get(seedOutboxToken);
  // With a keyset in the store, creating a wallet seals its phrase at once, hence the single entry
  // before `captureAll` has run.
  phrases.set('monero', await create(CoinType.monero));
  expect(await outbox.list()).toHaveLength(1);

  const session = sl.get(walletSessionManagerToken);
  const results = await sl.get(seedCaptureServiceToken).captureAll();
  // A result other than `SeedCaptured` counts as false too, so a failed capture would change the
  // tally of two false and five true.
  const verified = [...results.values()].map((result) => result instanceof SeedCaptured && result.verified);
  // Bitcoin's two chains have many addresses, so nothing is there to compare the first one with.
  expect(verified.toSorted()).toEqual([false, false, true, true, true, true, true]);
  // The wallet made last is the open one again after the captures.
  expect(session.walletId).toBe('monero_1');
  const names = (await files.list('/support')).map(({ name }) => name);
  // The verifier's throw-away wallets have this prefix, and none may be left behind.
  expect(names.filter((name) => name.startsWith('verify_'))).toEqual([]);

  const { entries } = await outbox.openAllWith([keyset]);
  const records = entries.filter((entry) => entry instanceof SeedRecord);
  // Compared by coin, so the order of the entries doesn't matter. Monero was sealed at creation
  // and is covered by `captureAll` as well, yet has one entry, as its id comes from the
  // fingerprint.
  expect(new Map(records.map(({ coin, secret }) => [coin, secret.seed]))).toEqual(phrases);
  // The restorer needs the engine, which the open session holds until it is released.
  await sl.get(engineLeaseToken).withEngineReleased(async () => {
    for (const record of records) {
      // An added digit gives an id that isn't taken: `monero_1` is restored as `monero_10`, beside
      // the wallet it came from.
      const walletId = `${record.sourceWalletId}0`;
      expect(await restoreAs(walletId, record)).toEqual(new DetachedRestoreDone({ walletId }));
    }
  });
}, 60_000);

/**
 * Turns a record into the restorer's parameters: the time gets another name, the secret is split
 * into phrase and passphrase, and the coin's name becomes its `CoinType`. The spread comes first,
 * so that this `coin` replaces the record's.
 */
function restoreAs(walletId: string, { createdAtMs: createdAt, secret, ...record }: SeedRecord) {
  return sl.get(detachedWalletRestorerToken).restoreDetached({
    ...record,
    walletId,
    createdAt,
    coin: CoinType[record.coin],
    seedPhrase: secret.seed,
    passphrase: secret.passphrase,
    pin: null,
  });
}
