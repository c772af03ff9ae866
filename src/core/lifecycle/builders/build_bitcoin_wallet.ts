import { CoinType } from '#/core/coins/coin_type';
import { BitcoinWallet } from '#/core/wallet/bitcoin/bitcoin_wallet';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { WalletBuilder } from './build_ffi_wallet';
import { nodeServices } from './node_services';

export const buildWallet: WalletBuilder = (location) =>
  new BitcoinWallet(location, { ...sl.get(deviceToken), ...nodeServices(CoinType.bitcoin) });
