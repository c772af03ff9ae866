/*
 * Tells the locator how to make an alias controller. The services are looked up when the factory
 * runs, so they needn't be registered before this function is called.
 */
import { aliasBannerStoreToken } from '#/core/aliases/alias_banner_store';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { paymentToken } from '#/core/payments/payment';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { AliasController, aliasControllerToken } from './presentation/alias_controller';

export function initAliasDependencies(): void {
  sl.registerFactory(
    aliasControllerToken,
    () =>
      new AliasController({
        aliases: sl.get(aliasServiceToken),
        banners: sl.get(aliasBannerStoreToken),
        // Looked up at each call, not while the controller is made.
        newPayment: () => sl.get(paymentToken),
        walletId: sl.get(walletSessionManagerToken).walletId,
      }),
  );
}
