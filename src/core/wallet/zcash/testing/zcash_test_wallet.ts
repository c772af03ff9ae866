import { createFakeDevice } from '#/platform/fake_device';
import { KeyFile } from '../../../keystore/key_file';
import type { NodeFailover } from '../../../nodes/node_failover';
import { SaplingParams } from '../sapling_params';
import { ZcashCore } from '../zcash_core';
import { ZcashEngines } from '../zcash_engines';
import { zcashKeyFile, zcashPayloadOf } from '../zcash_key_file';
import { ZcashWallet } from '../zcash_wallet';
import { FakeZcashEngine, zcashTestAccount } from './fake_zcash_engine';

export const zcashTestPath = '/support/wallet_zcash_1';
const firstZcashNode = 'https://first.test:443';

interface TestWalletOptions {
  readonly birthHeight?: number;
  readonly nodeFailover?: NodeFailover;
}

/** A wallet over a fake engine. Its file has the test account, so that it can be opened. */
export async function zcashTestWallet({
  birthHeight = 3_550_000,
  nodeFailover = async () => null,
}: TestWalletOptions = {}) {
  const engine = new FakeZcashEngine();
  engine.answers.accounts = [{ id: 1, birthHeight }];
  const device = createFakeDevice({
    engines: engine.engines,
    // Both follow the test's timers.
    clock: { now: () => Date.now(), elapsed: () => performance.now() },
  });
  const { clock, files, http, jobs } = device;
  const file = { path: zcashTestPath, password: btoa('p'.repeat(32)).replace('=', '') };
  const engines = new ZcashEngines(device.engines, files.folders.applicationSupport);
  const core = new ZcashCore(engines, jobs, new SaplingParams(engines, { files, http, paramFiles: [] }));
  const { passphrase, phrase: mnemonic, unifiedAddress } = zcashTestAccount;
  const payload = zcashPayloadOf({
    mnemonic,
    passphrase,
    derivation: { accountIndex: 0, useQsk: false },
    restoreHeight: birthHeight,
    address: unifiedAddress,
  });
  await new KeyFile(files, zcashKeyFile).write(file, payload);
  const newWallet = () =>
    new ZcashWallet(file, { core, clock, files, nodeUrl: firstZcashNode, nodeFailover });
  return { engine, files, core, newWallet, wallet: newWallet() };
}
