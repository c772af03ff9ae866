/*
 * Builds Zcash wallets on one shared `ZcashCore`, and asks servers for their status through the
 * same core. The core is created at the first wallet, warm-up or probe, whichever comes first, and
 * needs `register` before that.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import type { ZcashServerProbe } from '../../nodes/probes/zcash_probe_strategy';
import { saplingParamFiles } from '../../wallet/zcash/sapling_param_files';
import { SaplingParams } from '../../wallet/zcash/sapling_params';
import { ZcashCore, zcashCoreToken } from '../../wallet/zcash/zcash_core';
import { ZcashEngines } from '../../wallet/zcash/zcash_engines';
import { ZcashWallet } from '../../wallet/zcash/zcash_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';

export const register = () =>
  sl.registerLazySingleton(zcashCoreToken, () => {
    // The core and the Sapling parameters get the same `ZcashEngines`, so they don't each start
    // their own.
    const { engines: processes, files, http, jobs } = sl.get(deviceToken);
    const engines = new ZcashEngines(processes, files.folders.applicationSupport);
    return new ZcashCore(
      engines,
      jobs,
      new SaplingParams(engines, { files, http, paramFiles: saplingParamFiles }),
    );
  });

export const buildWallet: WalletBuilder = (location) => {
  const { clock, files } = sl.get(deviceToken);
  const core = sl.get(zcashCoreToken);
  return new ZcashWallet(location, { ...nodeServices(CoinType.zcash), core, clock, files });
};

export const warmUp = () => sl.get(zcashCoreToken).warmUp();

export const probeZcashServer: ZcashServerProbe = async (url, options) => {
  // A probe can come before any Zcash wallet was built, so it can't count on `register` having
  // run.
  sl.registerOnce(register);
  // Only the name of the latency changes: `latencyMs: 40` becomes `latency: 40`.
  const { latencyMs, ...status } = await sl.get(zcashCoreToken).serverInfo(url, options);
  return { ...status, latency: latencyMs };
};
