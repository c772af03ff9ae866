/*
 * Puts the cloud backup settings on screen: it takes the bloc from the locator, has it load, and
 * hands it to the view together with actions built from router, route and bloc. The page keeps no
 * state of its own.
 */
import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { cloudBackupSettingsBlocToken } from './cloud_backup_settings_bloc';
import { CloudBackupLoadRequested } from './cloud_backup_settings_event';
import { CloudBackupSettingsView } from './cloud_backup_settings_view';
import { createCloudBackupActions } from './create_cloud_backup_actions';

export { initCloudBackupSettings as register } from '../injection_container';

/** The cloud backup of all wallets. It needs no open one, since that closes while phrases are read. */
export default function CloudBackupSettingsPage() {
  const router = useRouter();
  const route = useRoute();
  // The load request is what takes the state out of loading; without it the biometric check
  // wouldn't run, and removals would ask for the PIN.
  const bloc = useBloc(
    () => sl.get(cloudBackupSettingsBlocToken),
    (bloc) => bloc.add(new CloudBackupLoadRequested()),
  );
  return (
    <SteadyAccent>
      <CloudBackupSettingsView
        bloc={bloc}
        actions={createCloudBackupActions(router, route, bloc)}
        screen={sl.get(deviceToken).screen}
        snackBars={sl.get(snackBarsToken)}
      />
    </SteadyAccent>
  );
}
