/*
 * Builds the Ethereum wallet object for a location from the device, the node services and a
 * history source. The catalog and the two settings are passed as functions that ask the locator on
 * each call, so a later change reaches a wallet that is already built.
 */
import { AppConstants } from '#/config/app_constants';
import { Env } from '#/config/env';
import { assetRegistryToken } from '#/core/assets/asset_registry';
import { tokenCatalogFor } from '#/core/assets/token_catalog_for';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import { CoinType } from '#/core/coins/coin_type';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { EtherscanHistorySource } from '#/core/wallet/evm/history/etherscan_history_source';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { WalletBuilder } from '../build_ffi_wallet';
import { nodeServices } from './node_services';

const coin = CoinType.ethereum;

export const buildWallet: WalletBuilder = (location) => {
  const device = sl.get(deviceToken);
  return new EvmWallet(location, {
    ...device,
    ...nodeServices(coin),
    historySource: EtherscanHistorySource.forNetwork(device, Env.etherscanApiKey, Env.ethHistoryApiUrl),
    tokenCatalog: () => tokenCatalogFor(coin, sl.get(userTokenStoreToken)),
    // Only a setting that was never stored falls back to true; a stored false stays false.
    hidesDust: () => sl.get(preferencesToken).getBool(AppConstants.prefHideDustFor(coin)) ?? true,
    hidesUnknownTokens: () =>
      sl.get(preferencesToken).getBool(AppConstants.prefTokenSpamFilterFor(coin)) ?? true,
    // Tokens that the wallet finds go to the asset registry, one at a time.
    onTokenFound: (token) => sl.get(assetRegistryToken).learn([token]),
  });
};
