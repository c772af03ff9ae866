/*
 * Shows the cloud backup settings, or the PIN and biometric gate in their place while the bloc
 * asks for confirmation. Both are drawn from one bloc state, and the answers from the gate go back
 * to the bloc as events. Beside the drawing, the view keeps the screen on during work, scrolls up
 * to where progress shows, and turns each notice into a snack bar before telling the bloc it was
 * shown.
 */
import { useRef } from 'react';
import { providerName } from '#/core/backup/transport/provider_name';
import { FingerprintIcon } from '#/design_system/icons/icons';
import { PinBiometricGate } from '#/design_system/pin/pin_biometric_gate';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { useKeepAwake } from '#/design_system/views/use_keep_awake';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import type { ScreenControl } from '#/platform/screen/screen_control';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import type { SnackBars } from '#/toolkit/overlays/snack_bars';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useNow } from '#/toolkit/use_now';
import type { CloudBackupActions } from './cloud_backup_actions';
import type { CloudBackupSettingsBloc } from './cloud_backup_settings_bloc';
import {
  CloudBackupNoticeShown,
  CloudBackupReauthCancelled,
  CloudBackupReauthWithBiometrics,
  CloudBackupReauthWithPin,
} from './cloud_backup_settings_event';
import type { CloudBackupWork } from './cloud_backup_settings_state';
import { SettingsStep } from './settings_step';

/**
 * Just one method of the screen and one of the snack bars is asked for, so a test can pass plain
 * objects.
 */
interface CloudBackupSettingsViewProps {
  readonly bloc: CloudBackupSettingsBloc;
  readonly actions: CloudBackupActions;
  readonly screen: Pick<ScreenControl, 'setKeepAwake'>;
  readonly snackBars: Pick<SnackBars, 'replace'>;
}

/** Begun from further down the page, while what becomes of it shows at the top. */
const workFromBelow: readonly (CloudBackupWork | null)[] = ['removing', 'addingBack', 'restoring', 'erasing'];

export function CloudBackupSettingsView({ bloc, actions, screen, snackBars }: CloudBackupSettingsViewProps) {
  const state = useBlocState(bloc, (state) => state);
  const head = useRef<HTMLDivElement>(null);
  const cancel = () => bloc.add(new CloudBackupReauthCancelled());
  // While the PIN is asked for, going back means cancelling the request, not leaving the page. The
  // app bar's back button runs the same `cancel`.
  usePopScope(!state.isAskingForPin, cancel);
  useKeepAwake(screen, state.work !== null);
  // The current time for the texts of the switch card, with an interval of 30,000 ms. It is only
  // kept running while the backup is on.
  const now = useNow(state.backup.enabled, 30_000);
  useBlocListener(bloc, ({ notice, provider, work }, previous) => {
    // Compares with the previous work, so other state changes during the same work don't pull the
    // page up again after the user has scrolled away.
    if (work !== previous.work && workFromBelow.includes(work)) {
      // Work can begin straight from the PIN gate, when the list and its head aren't mounted yet.
      // Waiting for a frame gives them time to appear, and if the head is still missing the
      // optional call does nothing.
      requestAnimationFrame(() => {
        void head.current?.scrollIntoView({ block: 'start', behavior: 'smooth' });
      });
    }
    // A notice counts only when it differs from the previous state's. The event added below clears
    // it, and that change to null is ignored here. Having passed through null, the same notice can
    // be told again later.
    if (notice && notice !== previous.notice) {
      snackBars.replace(
        notice === 'disabled'
          ? CloudBackupMessages.cloudBackupNoticeDisabled(providerName(provider))
          : CloudBackupMessages.notices[notice],
      );
      bloc.add(new CloudBackupNoticeShown());
    }
  });
  // This return has to stay below the hooks above, since React needs them to run in the same order
  // on each render.
  if (!state.isAskingForPin) {
    return <SettingsStep state={state} actions={actions} now={now} head={head} />;
  }
  return (
    <GlassScaffold appBar={<StepAppBar onBack={cancel} />}>
      <PinBiometricGate
        title={CloudBackupMessages.confirmTitle}
        subtitle={CloudBackupMessages.confirmBody}
        busyLabel={CloudBackupMessages.verifying}
        busy={state.isBusy}
        errorMessage={state.error === 'wrongPin' ? CloudBackupMessages.errors.wrongPin : null}
        cooldown={state.pinCooldown}
        biometricChecked={state.biometricChecked}
        biometricAvailable={state.biometricAvailable}
        biometricFailed={state.biometricFailed}
        biometricIcon={FingerprintIcon}
        onBiometric={() => bloc.add(new CloudBackupReauthWithBiometrics())}
        onCompleted={(pin) => bloc.add(new CloudBackupReauthWithPin({ pin }))}
      />
    </GlassScaffold>
  );
}
