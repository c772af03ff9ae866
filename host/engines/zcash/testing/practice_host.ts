/*
 * Starts a local host, links to it once and returns the functions by which a test works on it from
 * both ends. Engines and wallets are driven over the link, while payments and new blocks go
 * straight to the ledger in the host's data folder. An engine gets its folder and its node before
 * it is handed out, so a wallet's file can be opened on it at once. Whoever starts the host has to
 * call `stop`.
 */
import { EngineApi } from '#/core/wallet/engine/engine_api';
import { HostEngines } from '#/platform/engines/host_engines';
import type { ZcashCalls } from '#/platform/engines/zcash_calls';
import { createAppPaths } from '../../../storage/app_paths';
import { startLocalHost } from '../../../testing/local_host';
import { Ledger } from '../ledger';
import { ledgerPath } from '../ledger_path';
import { fundAddress, payAddress, type StrangersPayment } from '../pay_address';
import type { PracticeSettings } from '../practice_settings';
import { TestWallet } from './test_wallet';

export type PracticeHost = Awaited<ReturnType<typeof startPracticeHost>>;

/**
 * The ending `.test` is reserved for tests, so the name can't belong to a real server.
 */
export const practiceNode = 'https://node.test:443';

/** A local host whose practice engines a test drives without a wallet of the app. */
export async function startPracticeHost() {
  const host = await startLocalHost();
  const link = await host.connect();
  const engines = new HostEngines(link);

  const startEngine = async () => {
    const engine = new EngineApi<ZcashCalls>(await engines.start('zcash'));
    await engine.call('initialise', '/support');
    await engine.call('setServer', practiceNode);
    return engine;
  };

  /** Makes the file, or opens it again. Each index has an account of its own. */
  const openWallet = async (name: string, accountIndex = 0, birthHeight?: number) => {
    // Each call starts an engine of its own, so two open wallets never share one.
    const wallet = new TestWallet(await startEngine(), accountIndex);
    await wallet.open(`/support/${name}`, birthHeight);
    return wallet;
  };

  return {
    dataFolder: host.dataFolder,
    log: host.log,
    stop: () => host.stop(),
    startEngine,
    openWallet,
    configure: (settings: PracticeSettings) =>
      host.control('engines.configure', { engine: 'zcash', settings }),
    fund: (payment: StrangersPayment) => fundAddress(host.dataFolder, payment),
    // No engine takes part: the ledger is reached by its path in the data folder.
    mine: (blocks: number) => new Ledger(createAppPaths(host.dataFolder).resolve(ledgerPath)).mine(blocks),
    pay: (payment: StrangersPayment) => payAddress(host.dataFolder, payment),
  };
}
