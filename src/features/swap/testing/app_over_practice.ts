/*
 * Starts the app for a test, with the services that take the other side of its swaps, and opens
 * wallets in it. The host comes first, then the services, their settings and the app itself.
 * openNewWallet takes what it needs from the shared locator, so it works only after
 * startAppOverPractice, and a test can have just one such app at a time.
 */
import { onTestFinished } from 'vitest';
import type { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { sl } from '#/toolkit/locator';
import { Ledger } from '../../../../host/engines/zano/ledger';
import { ledgerPath } from '../../../../host/engines/zano/ledger_path';
import { createAppPaths } from '../../../../host/storage/app_paths';
import { startLocalHost } from '../../../../host/testing/local_host';
import { startSwaps } from '../../../../practice/swaps/start_swaps';
import { loadSettings } from './load_settings';

interface PracticeWorld {
  /** On which the services see deposits and pay out, beside Zano. */
  readonly chains: Parameters<typeof startSwaps>[0];
  /** Those of the nodes. */
  readonly settings?: Readonly<Record<string, string>>;
  /** Registers the feature that is tried. */
  readonly register: () => void;
}

/** The app with real engines and without screens, beside the other side of all swaps. It ends with the running test. */
export async function startAppOverPractice({ chains, register, settings = {} }: PracticeWorld) {
  const host = await startLocalHost();
  const link = await host.connect();
  const device = createFakeDevice({
    engines: new HostEngines(link),
    files: new HostFileSystem(link),
    http: hostHttpClients(link.services.http),
  });
  // Renamed because the caller's settings have that name already. Both are loaded together below,
  // and the caller's win where a key is in both.
  const { swaps, settings: services } = await startSwaps(chains);
  // The services follow the same data folder that the ledger below is read from.
  swaps.follow(host.dataFolder);
  // It chooses its nodes while it starts.
  await loadSettings({ ...services, ...settings });
  await init(device);
  sl.registerOnce(initPageServices);
  sl.registerOnce(register);
  // The order matters: the wallets are closed while the host still runs, and the locator is
  // emptied last because the session manager comes from it.
  onTestFinished(async () => {
    const sessions = sl.get(walletSessionManagerToken);
    sessions.lock();
    await sessions.pendingCloses;
    await host.stop();
    sl.reset();
  });
  const { dataFolder } = host;
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  // The clock is the one that the app got with its device, so the test and the app share it.
  return { clock: device.clock, dataFolder, ledger, swaps };
}

/** A new one, open. */
export async function openNewWallet(coin: CoinType) {
  const identity = newWalletIdentity(coin, sl.get(walletRegistryToken), { now: () => 1 });
  await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin: '123456' }));
  const { wallet, walletId } = sl.get(walletSessionManagerToken);
  // The result of creating isn't looked at above, so a failure shows here, as no wallet is open
  // then.
  if (!wallet || walletId === null) {
    throw new Error('no wallet');
  }
  return { wallet, walletId };
}
