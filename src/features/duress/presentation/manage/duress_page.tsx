/*
 * Connects the duress view to its cubit and to navigation. Mounting gets the cubit from the
 * locator and starts a load; each new state is rendered, and a listener turns failures into a
 * snack bar and an empty state into closing the route.
 */
import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { DuressMessages } from '#/l10n/duress_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { createDuressActions } from './create_duress_actions';
import { duressManageCubitToken } from './duress_manage_cubit';
import { DuressView } from './duress_view';

export { initDuressDependencies as register } from '../../injection_container';

/** The duress mode of the loaded profile. It needs no open wallet, since that closes while decoys are made. */
export default function DuressPage() {
  const router = useRouter();
  const route = useRoute();
  const manage = useBloc(
    () => sl.get(duressManageCubitToken),
    (manage) => void manage.load(),
  );
  const state = useBlocState(manage, (state) => state);
  // The failure count grows with each failure, so comparing it with the previous state shows the
  // message once per rise, say from 1 to 2, and not again when something else changes.
  useBlocListener(manage, ({ failures, isEmpty }, previous) => {
    if (failures > previous.failures) {
      sl.get(snackBarsToken).replace(DuressMessages.failed);
    }
    // isEmpty is false while loading, so the page does not close before its first answer. If that
    // first load fails, there are still no decoys and no backup in the state, so the message is
    // shown and the page closes.
    if (isEmpty) {
      route.close();
    }
  });
  return (
    <SteadyAccent>
      <DuressView state={state} actions={createDuressActions(router, route, manage)} />
    </SteadyAccent>
  );
}
