/*
 * Connects the security settings bloc to its view. The bloc comes from the locator and is sent a
 * load request; its whole state is spread onto the view as props. A biometric toggle goes back as
 * an event, while changing the PIN only pushes another route.
 */
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { securitySettingsBlocToken } from './security_settings_bloc';
import { SecurityBiometricToggled, SecurityLoadRequested } from './security_settings_event';
import { SecuritySettingsView } from './security_settings_view';

export { initSecurityDependencies as register } from '../injection_container';

/** What opens the app besides the PIN, and the way to another PIN. */
export default function SecuritySettingsPage() {
  const router = useRouter();
  // When canPop is false, onBack is undefined, which the view takes as having no page to go back
  // to.
  const route = useRoute();
  const bloc = useBloc(
    () => sl.get(securitySettingsBlocToken),
    (bloc) => bloc.add(new SecurityLoadRequested()),
  );
  const state = useBlocState(bloc, (state) => state);
  return (
    <SecuritySettingsView
      {...state}
      onBack={route.canPop ? () => route.close() : undefined}
      onBiometrics={(enabled) => bloc.add(new SecurityBiometricToggled({ enabled }))}
      onChangePin={() => void router.push('/settings/security/change-pin')}
    />
  );
}
