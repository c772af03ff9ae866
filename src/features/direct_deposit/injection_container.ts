/*
 * Registers how the bloc is put together from client, repository and store. The receive feature is
 * registered first, through registerOnce, as others may ask for it too.
 */
import { Env } from '#/config/env';
import { DirectDepositStore } from '#/core/direct_deposit/direct_deposit_store';
import { activeProfileToken } from '#/core/profile/active_profile';
import { profilePreferencesToken } from '#/core/profile/profile_preferences';
import { initReceiveDependencies } from '#/features/receive/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { DirectDepositClient } from './data/direct_deposit_client';
import { DirectDepositRepositoryImpl } from './data/direct_deposit_repository_impl';
import { DirectDepositBloc, directDepositBlocToken } from './presentation/direct_deposit_bloc';

export function initDirectDepositDependencies(): void {
  sl.registerOnce(initReceiveDependencies);
  sl.registerFactory(directDepositBlocToken, () => {
    // The id is read when the bloc is made, and its store stays bound to that profile. Looking it
    // up at each write would put a late answer into whichever profile is active by then.
    const { id } = sl.get(activeProfileToken);
    return new DirectDepositBloc({
      repository: new DirectDepositRepositoryImpl(
        new DirectDepositClient(sl.get(deviceToken).http, Env.dozovProxyBase),
      ),
      store: new DirectDepositStore(sl.get(profilePreferencesToken).view(id)),
    });
  });
}
