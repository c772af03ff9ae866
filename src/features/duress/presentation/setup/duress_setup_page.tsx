/*
 * Connects the setup cubit to the route and the view. The cubit's state goes to DuressSetupView,
 * and the view's taps come back through the actions object. The cubit decides about the steps,
 * while leaving is done here, with true for a finished setup and false for one given up.
 */
import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { DuressSetupActions } from './duress_setup_actions';
import { duressSetupCubitToken } from './duress_setup_cubit';
import type { DuressSetupMode } from './duress_setup_state';
import { DuressSetupView } from './duress_setup_view';

export { initDuressDependencies as register } from '../../injection_container';

/**
 * Sets the duress mode up, turns it on again or changes its PIN: the route's extra value says which. The route closes
 * with true once that is done. It needs no open wallet, since that closes while decoys are made.
 */
export default function DuressSetupPage({ extra }: RouteMatch) {
  const route = useRoute<boolean>();
  const setup = useBloc(
    () => sl.get(duressSetupCubitToken, modeOf(extra)),
    (setup) => void setup.load(),
  );
  const state = useBlocState(setup, (state) => state);
  const finish = () => route.close(true);
  const back = () => {
    // On the last step the change is already made, so going back from there counts as finishing.
    // Elsewhere a false from the cubit means that there is no earlier step.
    if (setup.state.step === 'done') {
      finish();
    } else if (!setup.back()) {
      route.close(false);
    }
  };
  usePopScope(false, back);
  useBlocListener(setup, ({ step, mode }, previous) => {
    // After a PIN change a short message takes the place of the done step. Comparing with the
    // previous step keeps this to the moment of arrival.
    if (step === 'done' && previous.step !== 'done' && mode === 'changePin') {
      sl.get(snackBarsToken).show(DuressSetupMessages.pinChanged);
      finish();
    }
  });

  const actions: DuressSetupActions = {
    start: () => setup.start(),
    back,
    // The promise is dropped here and below, as the cubit reports the outcome through its state.
    submitCurrentPin: (pin) => void setup.submitCurrentPin(pin),
    submitPin: (pin) => void setup.submitPin(pin),
    submitConfirm: (pin) => void setup.submitConfirm(pin),
    toggleWallet: (id) => setup.toggleWallet(id),
    confirmDecoys: () => void setup.confirmDecoys(),
    chooseBiometrics: (choice) => void setup.chooseBiometrics(choice),
    finish,
  };
  return (
    <SteadyAccent>
      <DuressSetupView state={state} actions={actions} />
    </SteadyAccent>
  );
}

function modeOf(extra: unknown): DuressSetupMode {
  // An unknown or absent value starts a creation.
  return extra === 'turnOn' || extra === 'changePin' ? extra : 'create';
}
