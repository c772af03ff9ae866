import { setImmediate } from 'node:timers/promises';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeEngines } from '#/platform/engines/fake_engines';
import type { Engine } from '../../../../../host/engines/engine';
import { Ledger, unlockConfirmations } from '../../../../../host/engines/zano/ledger';
import { ledgerPath } from '../../../../../host/engines/zano/ledger_path';
import { createPracticeEngine } from '../../../../../host/engines/zano/practice_engine';
import type { PracticeSettings } from '../../../../../host/engines/zano/practice_settings';
import { walletKeysOf } from '../../../../../host/engines/zano/wallet_keys';
import { createAppPaths } from '../../../../../host/storage/app_paths';
import { zanoAssetId } from '../../../assets/zano_asset_id';
import { SecretGenerator } from '../../../security/secret_generator';
import { SyncedSyncStatus } from '../../sync_status';
import { startKillableApp } from '../../testing/killable_app';
import { EngineGate } from '../engine_gate';
import { ZanoFfiWallet } from '../zano_ffi_wallet';
import { heldBy } from './held_by';

export const oneZano = 10n ** 12n;

/** Wallets over practice engines of this process, each with one of its own. All of it ends with the test. */
export async function startZanoWorld() {
  const app = await startKillableApp();
  const clock = new FakeClock(Date.now());
  const { resolve: resolvePath } = createAppPaths(app.host.dataFolder);
  const ledger = new Ledger(resolvePath(ledgerPath));
  const password = new SecretGenerator().walletPassword();
  const usual: PracticeSettings = { scanSpeed: 1e12 };
  let settings = usual;
  let engines: Engine[] = [];
  let fakes: FakeEngines[] = [];

  const startEngines = () => {
    const started = new FakeEngines({
      zano: (emit) => {
        const engine = createPracticeEngine({ resolvePath, emit, settings: { ...settings } }) as Engine;
        engines.push(engine);
        return { ...engine.methods, ZANO_PlainWallet_syncCall: noteBuilt(engine) };
      },
    });
    fakes.push(started);
    return started;
  };
  const builtIds = new Map<bigint, string>();
  const noteBuilt =
    ({ methods }: Engine) =>
    async (...values: never[]) => {
      const reply = String(await methods.ZANO_PlainWallet_syncCall?.(...values));
      const [, amount] = /"build_transaction".*"amount":(\d+)/.exec(values[2] ?? '') ?? [];
      const [, id] = /"tx_id":"(\w+)"/.exec(reply) ?? [];
      if (amount && id) {
        builtIds.set(BigInt(amount), id);
      }
      return reply;
    };
  const configure = (changed: PracticeSettings) => {
    settings = { ...usual, ...changed };
    for (const engine of engines) {
      engine.configure?.({ ...settings });
    }
  };
  return {
    clock,
    ledger,
    files: () => app.services.files,
    /** Of all wallets. */
    password,
    /** The id of the transfer of this amount that was built last. */
    builtId: (amount: bigint) => builtIds.get(amount) ?? '',
    /** The wallet of this file, not open yet. */
    walletAt(path = '/support/wallet_1'): ZanoFfiWallet {
      const { files } = app.services;
      const wallet = new ZanoFfiWallet(
        { path, password },
        {
          gate: new EngineGate({ engines: startEngines(), files }),
          files,
          clock,
          nodeUrl: 'https://node.test:443',
          nodeFailover: async () => null,
          nodeHealthCheck: async () => true,
          hidesDust: () => true,
        },
      );
      app.closeWithTest(wallet);
      return wallet;
    },
    /** How all engines behave from now on, beside what is usual. */
    configure,
    get settings() {
      return settings;
    },
    /** As if the app was killed: nothing that its wallets still do reaches anything. The next ones find their files. */
    async killApp(): Promise<void> {
      const killed = engines;
      for (const engine of killed) {
        engine.configure?.({ isOffline: true });
      }
      for (const { processes } of fakes) {
        for (const process of processes) {
          process.crash();
        }
      }
      engines = [];
      fakes = [];
      // Frees what waits in them.
      await Promise.all(killed.map(({ methods }) => methods.ZANO_PlainWallet_reset?.()));
      await app.kill();
    },
    /** Puts coins into the wallet that can be spent at once, each apart from the others. */
    async fund(address: string, ...amounts: readonly bigint[]): Promise<void> {
      const outputs = amounts.map((amount) => ({ owner: address, assetId: zanoAssetId, amount }));
      await ledger.submit({ inputs: [], outputs }, unlockConfirmations);
    },
    /** Of somebody whom nobody has paid yet. */
    newAddress: () => walletKeysOf(crypto.getRandomValues(new Uint8Array(32))).address,
    heldBy: (address: string) => heldBy(ledger, address),
    /** The wallet looks at the engine until it believes that it is synced. */
    async sync(wallet: ZanoFfiWallet): Promise<void> {
      for (let poll = 0; poll < 3; poll += 1) {
        await wallet.startSync();
        if (wallet.currentSyncStatus instanceof SyncedSyncStatus) {
          break;
        }
      }
      await setImmediate();
    },
  };
}
