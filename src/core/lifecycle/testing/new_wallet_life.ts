/*
 * Builds a real onboarding repository whose registry, session and secure storage run over a device
 * in memory, while the wallets, the PIN hash and the services around them are fakes. A test sets
 * how wallets, engine and nodes behave through `build` and `nodes`, calls the repository, then
 * reads the registry, the storage and the collecting arrays. Every call makes new objects, so the
 * wallets of one test do not show up in the next.
 */
import { createFakeDevice } from '#/platform/fake_device';
import { CoinType } from '../../coins/coin_type';
import { DaemonNode } from '../../nodes/daemon_node';
import { defaultNodeForCoin } from '../../nodes/node_presets';
import { ProfileId } from '../../profile/profile_id';
import { ActiveWalletStore } from '../../registry/active_wallet_store';
import { WalletRegistry } from '../../registry/wallet_registry';
import { SecretGenerator } from '../../security/secret_generator';
import { WalletSessionManager } from '../../session/wallet_session_manager';
import { SecureStorage } from '../../storage/secure_storage';
import type { WalletLocation } from '../../wallet/lifecycle_wallet';
import type { ReadyWallet } from '../../wallet/seed_capture_hook';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { OnboardingRepositoryImpl } from '../onboarding_repository_impl';

/** The repository over a device in memory and wallets that do as the test says. */
export function newWalletLife() {
  const device = createFakeDevice();
  const session = new WalletSessionManager();
  const registry = new WalletRegistry(device.preferences);
  const activeWallet = new ActiveWalletStore(device.preferences, registry);
  const storage = new SecureStorage(device);
  const nodes = {
    active: new Map<CoinType, DaemonNode>(),
    // Looked up at each call, so a node set in the middle of a test counts from then on; a coin
    // without one gets its preset.
    activeNode: (coin: CoinType) => nodes.active.get(coin) ?? defaultNodeForCoin(coin),
    pendingAutoPick: null as Promise<void> | null,
    pendingAutoPickMs: 0,
    /** What a pick that ends now has found. */
    move(coin: CoinType, address: string) {
      // An address that `custom` turns down changes nothing, and the node before stays active.
      const node = DaemonNode.custom(coin, address);
      if (node) {
        nodes.active.set(coin, node);
      }
    },
  };
  /** What happens around the wallets, for tests that watch the order. */
  const happened: string[] = [];
  const captured: ReadyWallet[] = [];
  /** Every wallet that was built. */
  const wallets: FakeLifecycleWallet[] = [];
  const build = {
    profileId: ProfileId.real as ProfileId,
    engineIdle: Promise.resolve(),
    /** Prepares the next wallets before they are used. */
    prepare: (_wallet: FakeLifecycleWallet, _location: WalletLocation) => {},
  };
  // Online and offline wallets both come from this function, so `wallets` holds them together in
  // the order of building. `prepare` runs before the repository gets the wallet, so a failure or
  // delay set there already meets the first call.
  const walletFactory = async (location: WalletLocation) => {
    const wallet = new FakeLifecycleWallet(location.coin);
    build.prepare(wallet, location);
    wallets.push(wallet);
    return wallet;
  };
  const repository = new OnboardingRepositoryImpl({
    walletFactory,
    offlineWalletFactory: walletFactory,
    files: device.files,
    storage,
    session,
    pinHasher: { hash: async (pin) => `hash of ${pin}` },
    secrets: new SecretGenerator(),
    preferences: device.preferences,
    registry,
    activeWallet,
    nodes,
    purger: { purge: async (id) => void happened.push(`purged ${id}`) },
    seedCapture: {
      onWalletReady: async (ready) => void captured.push(ready),
      onWalletDeleted: async () => {},
    },
    // Read through a function, so a test may replace `build.engineIdle` after the repository was
    // built; the profile below works alike.
    engineIdle: () => build.engineIdle,
    ensureDummySlots: async () => void happened.push('filled the PIN slots'),
    profileId: () => build.profileId,
    renameDecoysOf: async () => {},
    deleteAllDecoys: async () => void happened.push('deleted the decoys'),
    clearWebData: async () => void happened.push('cleared the web data'),
  });

  /** A wallet of an earlier start of the app. */
  async function addStored(coin: CoinType, id = `${coin.name}_1`): Promise<string> {
    // Without an `id`, `CoinType.monero` gives `monero_1` and the file `wallet_monero_1.keys`,
    // though the path that is stored lacks the `.keys`. A second wallet of the same coin needs an
    // id of its own.
    const path = `${device.files.folders.applicationSupport}/wallet_${id}`;
    await device.files.writeText(coin === CoinType.monero ? `${path}.keys` : path, 'wallet');
    await storage.saveWalletFilePath(id, path);
    await storage.saveWalletPassword(id, `password of ${id}`);
    await registry.add({ id, coin, displayName: id, createdAt: 1 });
    return id;
  }

  return {
    activeWallet,
    addStored,
    build,
    captured,
    device,
    happened,
    nodes,
    registry,
    repository,
    session,
    storage,
    walletFactory,
    wallets,
  };
}
