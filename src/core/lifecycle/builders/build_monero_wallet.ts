/*
 * Builds Monero wallets on one shared `MoneroEngines`, which `register` makes available and the
 * first wallet or `warmUp` creates. `register` must therefore run before either of them.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { MoneroEngines, moneroEnginesToken } from '../../wallet/monero/monero_engines';
import { MoneroFfiWallet } from '../../wallet/monero/monero_ffi_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';

export const register = () =>
  sl.registerLazySingleton(moneroEnginesToken, () => new MoneroEngines(sl.get(deviceToken).engines));

/**
 * The node services go along even when `offline` is set; the wallet gets the flag as well.
 */
export const buildWallet: WalletBuilder = (location, { offline }) => {
  const { files, clock } = sl.get(deviceToken);
  const engines = sl.get(moneroEnginesToken);
  return new MoneroFfiWallet(location, { ...nodeServices(CoinType.monero), engines, files, clock, offline });
};

export const warmUp = () => sl.get(moneroEnginesToken).warmUp();
