/*
 * Draws one PIN entry page for three steps: the person's current PIN, the new duress PIN and its
 * confirmation. The step picks the texts and the handler that gets the completed PIN, and the rest
 * of the state decides on the error, the cooldown and whether typing is possible. Keying the entry
 * by step keeps digits of one step out of the next.
 */
import { PinCodeBody } from '#/design_system/pin/pin_code_body';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { StepBar } from '#/design_system/steps/step_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { UnlockMessages } from '#/l10n/unlock_messages';
import type { DuressSetupActions } from './duress_setup_actions';
import type { DuressSetupState } from './duress_setup_state';
import { setupPosition } from './setup_position';

interface PinStepProps {
  readonly state: DuressSetupState;
  readonly actions: DuressSetupActions;
}

export function PinStep({ state, actions }: PinStepProps) {
  const { step, pinError, cooldown, checking, rejected, failed } = state;
  const { title, subtitle, submit } = entryOf(state, actions);
  // A refused PIN comes before a general failure: with `pinError` 'mismatch' and `failed` both
  // set, the mismatch is shown. The message takes the place of the subtitle.
  const error = pinError ? DuressSetupMessages.pinErrors[pinError] : failed ? DuressMessages.failed : null;
  return (
    <GlassScaffold
      appBar={
        <StepAppBar onBack={actions.back}>
          <StepBar {...setupPosition(state)} />
        </StepAppBar>
      }
    >
      <PinCodeBody
        key={step}
        title={title}
        subtitle={error ?? subtitle}
        isError={error !== null}
        error={rejected}
        enabled={!checking}
        isNew={step !== 'currentPin'}
        busyLabel={checking ? UnlockMessages.verifying : undefined}
        cooldown={cooldown}
        onCompleted={submit}
      />
    </GlassScaffold>
  );
}

/**
 * Whatever is neither 'currentPin' nor 'confirm' falls through to the entry of a new PIN, so a
 * further PIN step needs its own branch.
 */
function entryOf({ step, mode }: DuressSetupState, actions: DuressSetupActions) {
  if (step === 'currentPin') {
    return {
      title: DuressSetupMessages.ownPin,
      subtitle: DuressSetupMessages.ownPinBody,
      submit: actions.submitCurrentPin,
    };
  }
  if (step === 'confirm') {
    return {
      title: DuressSetupMessages.confirmPin,
      subtitle: DuressSetupMessages.confirmPinBody,
      submit: actions.submitConfirm,
    };
  }
  return {
    title: mode === 'changePin' ? DuressSetupMessages.newPin : DuressSetupMessages.choosePin,
    subtitle: DuressSetupMessages.choosePinBody,
    submit: actions.submitPin,
  };
}
