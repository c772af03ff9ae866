/*
 * Tells the locator how a `ReceiveBloc` is put together. The address, balances, wallet, asset
 * visibility and prices are looked up inside the factory function, so this happens when a bloc is
 * built and not while the features are being set up. The alias dependencies are registered from
 * here too.
 */
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { priceServiceToken } from '#/core/prices/price_service';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { getReceiveAddressToken } from '#/core/wallet_data/get_receive_address';
import { initAliasDependencies } from '#/features/aliases/injection_container';
import { sl } from '#/toolkit/locator';
import { ReceiveBloc, receiveBlocToken } from './presentation/receive_bloc';

export function initReceiveDependencies(): void {
  sl.registerOnce(initAliasDependencies);
  sl.registerFactory(
    receiveBlocToken,
    () =>
      new ReceiveBloc({
        getReceiveAddress: sl.get(getReceiveAddressToken),
        getBalances: sl.get(getBalancesToken),
        wallet: sl.get(walletBaseToken),
        visibility: sl.get(assetVisibilityServiceToken),
        prices: sl.get(priceServiceToken),
      }),
  );
}
