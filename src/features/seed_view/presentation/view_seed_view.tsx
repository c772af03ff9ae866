/*
 * Chooses what to show from the bloc's status and turns what the user does into events. While
 * identity is being proved there is a PIN and biometric gate; after that come the confirmation,
 * the secrets or a note that there are none. No step keeps state of its own here, so the bloc
 * alone decides when to move on. Leaving the screen sends the event that clears the bloc.
 */
import { useLayoutEffect } from 'react';
import { FingerprintIcon, ShieldIcon } from '#/design_system/icons/icons';
import { PinBiometricGate } from '#/design_system/pin/pin_biometric_gate';
import { BackAppBar } from '#/design_system/steps/back_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SensitiveScreen } from '#/design_system/views/sensitive_screen';
import { SeedViewMessages } from '#/l10n/seed_view_messages';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { ConfirmStep } from './confirm_step';
import { NoteCard } from './note_card';
import { RevealedStep } from './revealed_step';
import { Step } from './step';
import type { ViewSeedBloc } from './view_seed_bloc';
import {
  ViewSeedCleared,
  ViewSeedConfirmToggled,
  ViewSeedPhraseCopied,
  ViewSeedReauthWithBiometrics,
  ViewSeedReauthWithPassword,
  ViewSeedRevealRequested,
  ViewSeedSecretToggled,
} from './view_seed_event';

/** The way to a wallet's phrase and keys. What it has shown is forgotten when it goes. */
export function ViewSeedView({ bloc }: { bloc: ViewSeedBloc }) {
  // 'authenticating' belongs to the asking, so the gate stays mounted while a PIN is checked and
  // after it is refused.
  const isAsking = useBlocState(bloc, ({ status }) => status === 'prompt' || status === 'authenticating');
  // The other kind of effect may end after the holder has closed, which would keep what it holds.
  useLayoutEffect(() => () => bloc.add(new ViewSeedCleared()), [bloc]);
  return (
    <GlassScaffold appBar={<BackAppBar />} safeArea={!isAsking}>
      {isAsking ? <ReauthStep bloc={bloc} /> : <SecretsStep bloc={bloc} />}
    </GlassScaffold>
  );
}

/**
 * Refusals, cooldown and the state of biometrics all come from the bloc; the gate gives back only
 * a finished PIN or the wish to use biometrics.
 */
function ReauthStep({ bloc }: { bloc: ViewSeedBloc }) {
  const state = useBlocState(bloc, (state) => state);
  return (
    <PinBiometricGate
      title={SeedViewMessages.confirmIdentityTitle}
      subtitle={SeedViewMessages.confirmIdentityBody}
      busyLabel={SeedViewMessages.verifying}
      busy={state.status === 'authenticating'}
      errorMessage={state.errorMessage}
      cooldown={state.pinCooldown}
      biometricChecked={state.biometricChecked}
      biometricAvailable={state.biometricAvailable}
      biometricFailed={state.biometricFailed}
      biometricIcon={FingerprintIcon}
      onBiometric={() => bloc.add(new ViewSeedReauthWithBiometrics())}
      onCompleted={(pin) => bloc.add(new ViewSeedReauthWithPassword({ pin }))}
    />
  );
}

/**
 * Reached with the statuses 'confirm', 'revealing', 'revealed' and 'withheld'.
 */
function SecretsStep({ bloc }: { bloc: ViewSeedBloc }) {
  const state = useBlocState(bloc, (state) => state);
  // Just this branch is wrapped as a sensitive screen, as it is the only one that receives the
  // secrets.
  if (state.status === 'revealed') {
    return (
      <SensitiveScreen>
        <RevealedStep
          state={state}
          onToggle={(field) => bloc.add(new ViewSeedSecretToggled({ field }))}
          onPhraseCopied={() => bloc.add(new ViewSeedPhraseCopied())}
        />
      </SensitiveScreen>
    );
  }
  if (state.status === 'withheld') {
    return (
      <Step title={SeedViewMessages.withheldTitle}>
        <NoteCard icon={ShieldIcon} text={SeedViewMessages.withheldBody} />
      </Step>
    );
  }
  // 'confirm' and 'revealing' share this step, so a failed fetch shows its message where the
  // request was made, with the acknowledgement still in place.
  return (
    <ConfirmStep
      isConfirmed={state.confirmed}
      isRevealing={state.status === 'revealing'}
      errorMessage={state.errorMessage}
      onConfirm={(confirmed) => bloc.add(new ViewSeedConfirmToggled({ confirmed }))}
      onReveal={() => bloc.add(new ViewSeedRevealRequested())}
    />
  );
}
