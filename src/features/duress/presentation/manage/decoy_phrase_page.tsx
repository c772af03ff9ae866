import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { ViewSeedStarted } from '#/features/seed_view/presentation/view_seed_event';
import { ViewSeedView } from '#/features/seed_view/presentation/view_seed_view';
import { sl } from '#/toolkit/locator';
import { useBloc } from '#/toolkit/use_bloc';
import { decoySeedBlocToken } from './decoy_seed_bloc_token';

/** The phrase and keys of a decoy. The open wallet closes while they are read. */
export function DecoyPhrasePage({ walletId }: { walletId: string }) {
  const bloc = useBloc(
    () => sl.get(decoySeedBlocToken, walletId),
    (bloc) => bloc.add(new ViewSeedStarted()),
  );
  return (
    <SteadyAccent>
      <ViewSeedView bloc={bloc} />
    </SteadyAccent>
  );
}
