/*
 * Builds the EVM wallet for Ethereum from device, node and token services, with a history source
 * made from the settings in `Env`. `register` has to run first, because the token services look up
 * their store and registry when the wallet calls them.
 */
import { Env } from '#/config/env';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { EvmWallet } from '../../wallet/evm/evm_wallet';
import { EtherscanHistorySource } from '../../wallet/evm/history/etherscan_history_source';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';
import { initTokenServices, tokenServices } from './token_services';

const coin = CoinType.ethereum;

export const register = () => sl.registerOnce(initTokenServices);

export const buildWallet: WalletBuilder = (location) => {
  const device = sl.get(deviceToken);
  return new EvmWallet(location, {
    ...device,
    ...nodeServices(coin),
    ...tokenServices(coin),
    historySource: EtherscanHistorySource.forNetwork(device, Env.etherscanApiKey, Env.ethHistoryApiUrl),
  });
};
