/*
 * Chooses between the form and the PIN page by the bloc's state, and turns what is done on either
 * into events. Both are drawn within the same route, so going back from the PIN has to be handled
 * here. The one thing kept outside the bloc is whether the PIN was ever asked for.
 */
import { useState } from 'react';
import { FingerprintIcon } from '#/design_system/icons/icons';
import { PinBiometricGate } from '#/design_system/pin/pin_biometric_gate';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SharedNotesMessages } from '#/l10n/shared_notes_messages';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { SharedNotesForm } from './shared_notes_form';
import type { SharedNotesSettingsBloc } from './shared_notes_settings_bloc';
import {
  SharedNotesAuthorChanged,
  SharedNotesReauthCancelled,
  SharedNotesReauthWithBiometrics,
  SharedNotesReauthWithPin,
  SharedNotesToggled,
} from './shared_notes_settings_event';

interface SharedNotesSettingsViewProps {
  readonly bloc: SharedNotesSettingsBloc;
  readonly onBack?: () => void;
}

export function SharedNotesSettingsView({ bloc, onBack }: SharedNotesSettingsViewProps) {
  const state = useBlocState(bloc, (state) => state);
  // Stays true once the PIN page was shown. The form is mounted afresh after it, and this tells it
  // to put the focus on the toggle; on the first visit the focus is left alone.
  const [hasAsked, setHasAsked] = useState(false);
  // Set during the render, which React answers by rendering again at once. The check of hasAsked
  // keeps that from repeating without end.
  if (state.isAskingForPin && !hasAsked) {
    setHasAsked(true);
  }
  const cancel = () => bloc.add(new SharedNotesReauthCancelled());
  // While the PIN is asked for, a pop cancels the request instead of leaving the page, just as the
  // back button of the app bar does.
  usePopScope(!state.isAskingForPin, cancel);
  if (!state.isAskingForPin) {
    return (
      <SharedNotesForm
        state={state}
        onToggled={(isOn) => bloc.add(new SharedNotesToggled({ isOn }))}
        onAuthorChanged={(text) => bloc.add(new SharedNotesAuthorChanged({ text }))}
        onBack={onBack}
        isBack={hasAsked}
      />
    );
  }
  return (
    <GlassScaffold appBar={<StepAppBar onBack={cancel} />}>
      <PinBiometricGate
        title={SharedNotesMessages.confirmTitle}
        subtitle={SharedNotesMessages.confirmBody}
        busyLabel={SharedNotesMessages.verifying}
        busy={state.isBusy}
        errorMessage={state.error === 'wrongPin' ? SharedNotesMessages.errors.wrongPin : null}
        cooldown={state.pinCooldown}
        biometricChecked={state.biometricChecked}
        biometricAvailable={state.biometricAvailable}
        biometricFailed={state.biometricFailed}
        biometricIcon={FingerprintIcon}
        onBiometric={() => bloc.add(new SharedNotesReauthWithBiometrics())}
        onCompleted={(pin) => bloc.add(new SharedNotesReauthWithPin({ pin }))}
      />
    </GlassScaffold>
  );
}
