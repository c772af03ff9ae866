/*
 * Joins the bloc of the open wallet to the home view. The bloc is asked to load when it is made,
 * and its state goes to the view together with the alias, the registry's record and the
 * connection. The hooks for actions and reactions work on that same bloc. After the mount, a tap
 * held from the opening home is run through these actions, then forgotten.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { UnexpectedFailure } from '#/core/error/failures';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { nodeMonitorToken } from '#/core/session/node_monitor';
import { walletSnapshotCacheToken } from '#/core/wallet_data/wallet_snapshot_cache';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { ErrorView } from '#/design_system/views/error_view';
import { HomeMessages } from '#/l10n/home_messages';
import { sl } from '#/toolkit/locator';
import { keepEarlyDigits } from '#/toolkit/navigation/early_digits';
import { useIsTopRoute } from '#/toolkit/navigation/use_route';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import { useConnection } from '../offline/use_connection';
import { walletHomeBlocToken } from '../wallet_home_bloc';
import { WalletHomeLoadRequested } from '../wallet_home_event';
import type { HeldTap } from './held_tap';
import { HomeView } from './home_view';
import type { HiddenAmounts } from './use_hidden_amounts';
import { useHomeActions } from './use_home_actions';
import { useHomeReactions } from './use_home_reactions';
import { useOwnAliases } from './use_own_aliases';
import { useQuietArrival } from './use_quiet_arrival';
import { WcSessionsBuilder } from './wc_sessions_builder';

interface WalletHomeProps extends HiddenAmounts {
  readonly walletId: string;
  /** The last one from before the wallet was open. */
  readonly heldTap: HeldTap | null;
  readonly holdTap: (tap: HeldTap | null) => void;
}

/** The home of the open wallet, for one session. */
export function WalletHome({ walletId, heldTap, holdTap, hidden, toggleHidden }: WalletHomeProps) {
  const home = useBloc(
    () => sl.get(walletHomeBlocToken, walletId),
    (home) => home.add(new WalletHomeLoadRequested()),
  );
  const state = useBlocState(home, (state) => state);
  const aliases = useOwnAliases(home);
  const aliasHandle = useBlocState(aliases, ({ handle }) => handle);
  // Its name can change without the wallet doing anything.
  const record = useListenable(sl.get(walletRegistryToken), (registry) => registry.byId(walletId));
  const wantsAlias = useBlocState(aliases, ({ isOffered }) => isOffered);
  // As long as the state is unread the offer counts as not wanted. One that turns up later, while
  // the home is in sight, waits until another page covers the home, so that it doesn't push the
  // content away under a finger.
  const offersAlias = useQuietArrival(wantsAlias && !state.isUnread);
  const { isOffline, isRetrying, retry } = useConnection();
  const connection = useListenable(sl.get(nodeMonitorToken), (monitor) => monitor.connection);
  // True for the first commit; the effect then turns it off, at the cost of a second render.
  const [isFirstFrame, setFirstFrame] = useState(true);
  useEffect(() => setFirstFrame(false), []);

  useHomeReactions(home, { hidden, isOffline });
  const actions = useHomeActions(home, {
    walletId,
    aliases,
    hidden,
    toggleHidden,
    retryConnection: retry,
  });
  const isTop = useIsTopRoute();
  // An effect event, so that the effect below can run just once and still see the latest tap,
  // actions and top route.
  const runHeldTap = useEffectEvent(() => {
    // Who has gone on meanwhile isn't taken back.
    if (heldTap?.walletId === walletId && isTop) {
      // Comes before the tap is run, because that may open a page with a keypad, for which the
      // digits typed during the opening are meant.
      keepEarlyDigits();
      heldTap.run(actions);
    }
    // Dropped even if it wasn't run. Otherwise a tap meant for this wallet could go off in a later
    // session, when nobody expects it.
    holdTap(null);
  });
  useEffect(() => runHeldTap(), []);

  // Must stay below the hooks, which React needs in the same order at every render, whether the
  // wallet has loaded or failed.
  if (state.status === 'error') {
    return (
      <GlassScaffold safeArea>
        <ErrorView.fromFailure
          title={HomeMessages.errorTitle}
          failure={state.failure ?? new UnexpectedFailure('unknown')}
          onRetry={() => home.add(new WalletHomeLoadRequested())}
        />
      </GlassScaffold>
    );
  }
  // One reason is enough: online with live balances, but with an unreachable node, the view still
  // gets the time of the last sync. A connection that is null isn't taken for unreachable. When
  // nothing is outdated the cache isn't read at all.
  const isOutdated = isOffline || !state.balancesLive || connection?.state === 'unreachable';
  const lastSyncedAt = isOutdated ? sl.get(walletSnapshotCacheToken).readSyncedAt(walletId) : null;
  return (
    <WcSessionsBuilder>
      {(openDapps) => (
        <HomeView
          home={state}
          walletName={record?.displayName ?? null}
          aliasHandle={aliasHandle}
          offersAlias={offersAlias}
          isRestoring={record?.restorePending ?? false}
          isFirstFrame={isFirstFrame}
          hidden={hidden}
          lastSyncedAt={lastSyncedAt}
          offline={isOffline ? { isRetrying } : null}
          connection={connection}
          actions={{ ...actions, openDapps }}
        />
      )}
    </WcSessionsBuilder>
  );
}
