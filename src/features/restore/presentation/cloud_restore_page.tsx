/*
 * Makes the bloc, starts it with its first event and hands it to RestoreView together with the
 * ways out. The register export sets up the dependencies and has to run before the page looks up
 * the bloc.
 */
import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { cloudRestoreBlocToken } from './cloud_restore_bloc';
import { CloudRestoreStarted } from './cloud_restore_event';
import { RestoreView } from './restore_view';
import { useRestoreExits } from './use_restore_exits';

export { initRestoreDependencies as register } from '../injection_container';

/** Brings everything back from the cloud backup. It needs no open wallet, since that closes while others are made. */
export default function CloudRestorePage() {
  const router = useRouter();
  const route = useRoute();
  const bloc = useBloc(
    () => sl.get(cloudRestoreBlocToken),
    (bloc) => bloc.add(new CloudRestoreStarted()),
  );
  const exits = useRestoreExits();
  // Waits until the duress setup is left again. This page may have gone from the router by then,
  // and in that case there is nothing here to finish.
  const setUpDuress = async () => {
    await router.push('/settings/security/duress/setup', 'turnOn');
    if (router.routes.includes(route)) {
      exits.finish();
    }
  };
  return (
    <SteadyAccent>
      <RestoreView
        bloc={bloc}
        exits={{ ...exits, setUpDuress: () => void setUpDuress() }}
        screen={sl.get(deviceToken).screen}
      />
    </SteadyAccent>
  );
}
