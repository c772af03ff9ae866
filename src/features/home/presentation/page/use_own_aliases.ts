import { useEffect, useRef } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { type AliasController, aliasControllerToken } from '#/features/aliases/presentation/alias_controller';
import type { StateHolder } from '#/toolkit/bloc';
import { sl } from '#/toolkit/locator';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { WalletHomeState } from '../wallet_home_state';

/** Looks for the open wallet's aliases at once, and again when the wallet has synced: only then it knows them all. */
export function useOwnAliases(home: StateHolder<WalletHomeState>): AliasController {
  const aliases = useBloc(() => sl.get(aliasControllerToken));
  const isSynced = useBlocState(
    home,
    ({ coin, syncStatus }) => chainCapabilities[coin.name].aliases && syncStatus instanceof SyncedSyncStatus,
  );
  const hasLooked = useRef(false);
  useEffect(() => {
    if (isSynced && !hasLooked.current) {
      hasLooked.current = true;
      void aliases.refreshMyAlias();
    }
  }, [aliases, isSynced]);
  return aliases;
}
