/*
 * Builds the TRON wallet from device, node and token services, with a history source that gets the
 * same API key as the wallet itself. `register` has to run first, because the token callbacks look
 * up what it registers when the wallet calls them.
 */
import { Env } from '#/config/env';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { FailoverTronHistorySource } from '../../wallet/tron/history/failover_tron_history_source';
import { TronWallet } from '../../wallet/tron/tron_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';
import { initTokenServices, tokenServices } from './token_services';

const coin = CoinType.tron;

export const register = () => sl.registerOnce(initTokenServices);

export const buildWallet: WalletBuilder = (location) => {
  const device = sl.get(deviceToken);
  const { tronGridApiKey: apiKey, tronHistoryApiUrl } = Env;
  return new TronWallet(location, {
    ...device,
    ...nodeServices(coin),
    ...tokenServices(coin),
    apiKey,
    historySource: FailoverTronHistorySource.forNetwork(device, apiKey, tronHistoryApiUrl),
  });
};
