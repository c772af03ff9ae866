/*
 * Builds Zano wallets that all go through one shared `EngineGate`. `register` only stores how to
 * make the gate; the first wallet or `warmUp` creates it, so `register` must come before both.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { settings } from '../../preferences/settings';
import { preferencesToken } from '../../profile/profile_preferences';
import { EngineGate } from '../../wallet/zano/engine_gate';
import { engineGateToken } from '../../wallet/zano/engine_gate_token';
import { ZanoFfiWallet } from '../../wallet/zano/zano_ffi_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';

/**
 * Until this has run, the gate has no registration, and code that can do without Zano has to allow
 * for that.
 */
export const register = () =>
  sl.registerLazySingleton(engineGateToken, () => new EngineGate(sl.get(deviceToken)));

export const buildWallet: WalletBuilder = (location) =>
  new ZanoFfiWallet(location, {
    ...nodeServices(CoinType.zano),
    gate: sl.get(engineGateToken),
    files: sl.get(deviceToken).files,
    clock: sl.get(deviceToken).clock,
    // Read each time, so that a change reaches the open wallet.
    hidesDust: () => settings.hidesDust.of(CoinType.zano).read(sl.get(preferencesToken)),
  });

export const warmUp = () => sl.get(engineGateToken).warmUp();
