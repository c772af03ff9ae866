import { aliasBannerStoreToken } from '#/core/aliases/alias_banner_store';
import { aliasServiceToken } from '#/core/aliases/alias_service';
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
        walletId: sl.get(walletSessionManagerToken).walletId,
      }),
  );
}
