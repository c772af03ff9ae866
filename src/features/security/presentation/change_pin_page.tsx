/*
 * Walks through the three PIN entries of a change and submits them to the bloc together. The
 * number of PINs held decides the step, and the bloc's state decides the rest: success shows a
 * message and closes the route, a refusal empties the entries.
 */
import { useState } from 'react';
import { SecurityMessages } from '#/l10n/security_messages';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { ChangePinView } from './change_pin_view';
import { securitySettingsBlocToken } from './security_settings_bloc';
import { SecurityChangePinSubmitted } from './security_settings_event';

export { initSecurityDependencies as register } from '../injection_container';

/** Takes the current PIN, the new one and that once more. They are checked together, so a refusal begins anew. */
export default function ChangePinPage() {
  const route = useRoute();
  const bloc = useBloc(() => sl.get(securitySettingsBlocToken));
  const state = useBlocState(bloc, (state) => state);
  // Holds two PINs at most: none means the step 'current', one means 'new', two mean
  // 'confirmation'.
  const [entered, setEntered] = useState<readonly string[]>([]);
  const [currentPin, newPin] = entered;
  const isWorking = state.status === 'working';
  // Who leaves now would not know which PIN holds.
  usePopScope(!isWorking);
  useBlocListener(bloc, ({ status, isRefusal }) => {
    if (status === 'success') {
      sl.get(snackBarsToken).show(SecurityMessages.pinChanged);
      route.close();
    } else if (isRefusal) {
      // With no entries the first step returns, which is also where the view shows the error and
      // the wait.
      setEntered([]);
    }
  });
  const complete = (pin: string) => {
    if (currentPin === undefined || newPin === undefined) {
      setEntered([...entered, pin]);
    } else {
      // The third PIN goes straight into the event and isn't stored, so the step stays
      // 'confirmation' while the bloc works.
      bloc.add(new SecurityChangePinSubmitted({ currentPin, newPin, confirmPin: pin }));
    }
  };
  return (
    <ChangePinView
      step={newPin === undefined ? (currentPin === undefined ? 'current' : 'new') : 'confirmation'}
      error={
        state.errorMessage ??
        (state.securityError === 'currentPinIncorrect' ? SecurityMessages.currentPinIncorrect : null)
      }
      cooldown={state.pinCooldown}
      isWorking={isWorking}
      onCompleted={complete}
    />
  );
}
