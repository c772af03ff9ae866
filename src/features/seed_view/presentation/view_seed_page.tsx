/*
 * Ties the screen to the wallet session: the session's generation serves as the key, and a bloc
 * from the locator is started for the view below it.
 */
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { useBloc } from '#/toolkit/use_bloc';
import { useListenable } from '#/toolkit/use_listenable';
import { viewSeedBlocToken } from './view_seed_bloc';
import { ViewSeedStarted } from './view_seed_event';
import { ViewSeedView } from './view_seed_view';

export { initViewSeedDependencies as register } from '../injection_container';

/** The phrase and keys of the open wallet. With another wallet, or none, it begins anew. */
export default function ViewSeedPage() {
  const generation = useListenable(sl.get(walletSessionManagerToken), (session) => session.generation);
  return <ViewSeedOfSession key={generation} />;
}

/**
 * Separate from the page so that a new key remounts it, which runs the bloc setup again.
 */
function ViewSeedOfSession() {
  const bloc = useBloc(
    () => sl.get(viewSeedBlocToken),
    (bloc) => bloc.add(new ViewSeedStarted()),
  );
  return <ViewSeedView bloc={bloc} />;
}
