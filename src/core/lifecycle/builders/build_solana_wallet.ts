/*
 * Builds the Solana wallet from device, node and token services, plus the Helius key and a proxy
 * address derived from the settings in `Env`. `register` has to run first, because the token
 * callbacks look up what it registers when the wallet calls them.
 */
import { Env } from '#/config/env';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { SolanaProtocol } from '../../money/coin_protocol';
import { SolanaWallet } from '../../wallet/solana/solana_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';
import { initTokenServices, tokenServices } from './token_services';

export const register = () => sl.registerOnce(initTokenServices);

export const buildWallet: WalletBuilder = (location) => {
  const { heliusApiKey, solanaProxyUrl } = Env;
  return new SolanaWallet(location, {
    ...sl.get(deviceToken),
    ...nodeServices(CoinType.solana),
    ...tokenServices(CoinType.solana),
    heliusApiKey,
    proxyRpcUrl: SolanaProtocol.heliusProxyUrlFor(solanaProxyUrl),
  });
};
