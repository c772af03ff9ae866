/*
 * Builds the Bitcoin wallet from the device's services and the coin's node services, which are
 * spread last and win on a shared key.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { BitcoinWallet } from '../../wallet/bitcoin/bitcoin_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';

export const buildWallet: WalletBuilder = (location) =>
  new BitcoinWallet(location, { ...sl.get(deviceToken), ...nodeServices(CoinType.bitcoin) });
