/*
 * Builds the Bitcoin Cash wallet from the device's services and the coin's node services, which
 * are spread last and so win on a shared key.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { BitcoinCashWallet } from '../../wallet/bitcoin_cash/bitcoin_cash_wallet';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';

export const buildWallet: WalletBuilder = (location) =>
  new BitcoinCashWallet(location, { ...sl.get(deviceToken), ...nodeServices(CoinType.bitcoinCash) });
