import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { SecretGenerator } from '#/core/security/secret_generator';
import { SyncingSyncStatus } from '#/core/wallet/sync_status';
import { SaplingParams } from '#/core/wallet/zcash/sapling_params';
import { ZcashCore } from '#/core/wallet/zcash/zcash_core';
import { ZcashEngines } from '#/core/wallet/zcash/zcash_engines';
import { ZcashWallet } from '#/core/wallet/zcash/zcash_wallet';
import type { Engines } from '#/platform/engines/engines';
import { createFakeDevice } from '#/platform/fake_device';
import { buildForTests } from '../host/children/build_for_tests';
import { EngineChild } from '../host/engines/engine_child';
import { Ledger } from '../host/engines/zcash/ledger';
import { ledgerPath } from '../host/engines/zcash/ledger_path';
import { outputFor } from '../host/engines/zcash/output_for';
import type { PracticeSettings } from '../host/engines/zcash/practice_settings';
import { makeAppFolders } from '../host/storage/app_folders';
import { createAppPaths } from '../host/storage/app_paths';
import type { Bench } from './bench';
import { timed } from './timed';

const payments = 500;
const scannedBlocks = 200_000;

export default [
  {
    name: 'A new Zcash wallet, its engine included',
    unit: 'ms',
    allowed: 1000,
    run: () => withWallet({}, (wallet) => timed(() => wallet.generate())),
  },
  {
    name: 'Its balance and history during a scan',
    unit: 'ms',
    allowed: 20,
    run: () =>
      withWallet({ scanSpeed: scannedBlocks / 4 }, async (wallet, dataFolder) => {
        await wallet.generate();
        await payWallet(wallet, dataFolder);
        await wallet.syncNow();
        await wallet.startSync();
        await wallet.rescan();
        while (!(wallet.currentSyncStatus instanceof SyncingSyncStatus)) {
          await wait(5);
        }
        return timed(async () => {
          await wallet.getBalances();
          await wallet.getTransfersPage({ limit: 10, offset: 0 });
        });
      }),
  },
] satisfies Bench[];

/** Its page part runs in this process, its engine in one of its own. */
async function withWallet(
  settings: PracticeSettings,
  measure: (wallet: ZcashWallet, dataFolder: string) => Promise<number>,
): Promise<number> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-bench-'));
  makeAppFolders(dataFolder);
  const { files, http, jobs } = createFakeDevice();
  const engines = new ZcashEngines(await enginesIn(dataFolder, settings), files.folders.applicationSupport);
  const wallet = new ZcashWallet(
    { path: '/support/wallet', password: new SecretGenerator().walletPassword() },
    {
      core: new ZcashCore(engines, jobs, new SaplingParams(engines, { files, http, paramFiles: [] })),
      clock: { now: Date.now, elapsed: () => performance.now() },
      files,
      nodeUrl: 'https://node.test:443',
      nodeFailover: async () => null,
    },
  );
  try {
    return await measure(wallet, dataFolder);
  } finally {
    await wallet.close();
    await rm(dataFolder, { recursive: true });
  }
}

async function enginesIn(dataFolder: string, settings: PracticeSettings): Promise<Engines> {
  const file = `${await buildForTests()}/engine_process.js`;
  const environment = { dataFolder, log: { info: console.info, warn: console.warn } };
  return {
    async start(name) {
      const listeners = new Set<(event: string, value: unknown) => void>();
      const child = new EngineChild(name, file, { ...settings }, environment, (event, value) => {
        for (const listener of listeners) {
          listener(event, value);
        }
      });
      await child.started;
      return {
        call: (method, ...values) => child.call(method, values),
        onEvent: (listener) => {
          listeners.add(listener);
          return () => listeners.delete(listener);
        },
        ended: child.ended,
        stop: () => child.stop(),
      };
    },
  };
}

async function payWallet(wallet: ZcashWallet, dataFolder: string): Promise<void> {
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  const output = outputFor({ address: await wallet.getAddress(), amount: 10_000n, memo: '' }, 3);
  for (let count = 0; count < payments; count++) {
    await ledger.submit({ inputs: [], outputs: [output] });
  }
  await ledger.mine();
}
