/*
 * Provides the alias controller and decides when it must look again. The sync status comes from
 * the home's state and the list of owned aliases from the preferences. A ref remembers the list at
 * the last look, which needs no render of its own.
 */
import { useEffect, useRef } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { OwnedAliases } from '#/core/aliases/owned_aliases';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { type AliasController, aliasControllerToken } from '#/features/aliases/presentation/alias_controller';
import type { StateHolder } from '#/toolkit/bloc';
import { sl } from '#/toolkit/locator';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import type { WalletHomeState } from '../wallet_home_state';

/**
 * Looks for the open wallet's aliases at once, again when the wallet has synced, because only then it knows them all, and
 * whenever another page has claimed one.
 */
export function useOwnAliases(home: StateHolder<WalletHomeState>): AliasController {
  const aliases = useBloc(() => sl.get(aliasControllerToken));
  const isSynced = useBlocState(
    home,
    ({ coin, syncStatus }) => chainCapabilities[coin.name].aliases && syncStatus instanceof SyncedSyncStatus,
  );
  const { walletId } = sl.get(walletSessionManagerToken);
  // Joined into a string, so that equal lists compare as equal. A new array at each change of the
  // preferences would look like a new list and run the effect.
  const owned = useListenable(sl.get(preferencesToken), (preferences) =>
    new OwnedAliases(preferences).of(walletId ?? '').join(),
  );
  const looked = useRef<string | null>(null);
  useEffect(() => {
    // The ref begins as null, which differs even from the empty string of a wallet without
    // aliases, so the first sync does lead to a look. A change from no alias to one leads to
    // another, but a sync that is lost and regained with the same list doesn't.
    if (isSynced && looked.current !== owned) {
      looked.current = owned;
      void aliases.refreshMyAlias();
    }
  }, [aliases, isSynced, owned]);
  return aliases;
}
