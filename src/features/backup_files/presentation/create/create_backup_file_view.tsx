/*
 * Draws the screen that fits the cubit's step: the PIN and biometric gate, the password form or
 * the final message. Taps and typed text go to the cubit, and its new state comes back through
 * `useBlocState`. The question about unreadable wallets is no screen of its own; a listener opens
 * it as an alert over the password form and passes the answer back.
 */
import { FingerprintIcon } from '#/design_system/icons/icons';
import { PinBiometricGate } from '#/design_system/pin/pin_biometric_gate';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SensitiveScreen } from '#/design_system/views/sensitive_screen';
import { BackupMessages } from '#/l10n/backup_messages';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { CreateBackupFileCubit } from './create_backup_file_cubit';
import { PasswordStep } from './password_step';
import { SavedStep } from './saved_step';
import { showUnreadableWallets } from './show_unreadable_wallets';

interface CreateBackupFileViewProps {
  readonly cubit: CreateBackupFileCubit;
  readonly onClose: () => void;
}

export function CreateBackupFileView({ cubit, onClose }: CreateBackupFileViewProps) {
  const router = useRouter();
  const state = useBlocState(cubit, (state) => state);
  const { step } = state;
  // Going back is held off while the file is made or saved, and also once it is saved, where the
  // button of the last step leads out.
  usePopScope(!state.isBusy && step !== 'saved');
  // Acts only on entering 'unreadable', so another change within that step can't open a second
  // alert. A second incomplete result passes through 'working' first and does ask again.
  useBlocListener(cubit, async ({ step, unreadable, readable }, previous) => {
    if (step !== 'unreadable' || previous.step === 'unreadable') {
      return;
    }
    const goesOn = await showUnreadableWallets(router, unreadable, readable);
    // The cubit may have been closed while the alert was open, and must then get no more calls.
    if (cubit.isClosed) {
      return;
    }
    if (goesOn) {
      await cubit.backUpTheOthers();
    } else {
      cubit.dropUnreadable();
    }
  });

  if (step === 'saved') {
    return <SavedStep fileName={state.fileName ?? ''} onDone={onClose} />;
  }
  // 'password', 'working', 'unreadable' and 'saving' share one form that stays mounted, so the
  // typed passwords survive a failed or cancelled save.
  if (step !== 'checking' && step !== 'reauth') {
    return (
      <SensitiveScreen>
        <PasswordStep
          state={state}
          onEdited={() => cubit.passwordEdited()}
          onSave={(password, confirmation) => void cubit.save(password, confirmation)}
          onBack={onClose}
        />
      </SensitiveScreen>
    );
  }
  return (
    <GlassScaffold appBar={<StepAppBar onBack={onClose} />}>
      <PinBiometricGate
        title={BackupMessages.confirmTitle}
        subtitle={BackupMessages.confirmBody}
        busyLabel={BackupMessages.verifying}
        busy={state.authenticating}
        errorMessage={state.error === 'wrongPin' ? BackupMessages.errors.wrongPin : null}
        cooldown={state.pinCooldown}
        biometricChecked={state.biometricChecked}
        biometricAvailable={state.biometricAvailable}
        biometricFailed={state.biometricFailed}
        biometricIcon={FingerprintIcon}
        onBiometric={() => void cubit.reauthWithBiometrics()}
        onCompleted={(pin) => void cubit.reauthWithPin(pin)}
      />
    </GlassScaffold>
  );
}
