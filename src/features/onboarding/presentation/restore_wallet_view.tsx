/*
 * Leads from the form through the PIN to the end of a restore. The bloc's status and the local
 * stage together pick what is shown; "restored" and "locked" win over the stage. Moving on from
 * the form only changes the stage, unless the app has a PIN: the bloc gets phrase and PINs
 * together after the second entry. A bad phrase is therefore found late, and the listener then
 * brings the form back.
 */
import { useState } from 'react';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SensitiveScreen } from '#/design_system/views/sensitive_screen';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { BiometricOffer } from './biometric_offer';
import { CreatePinStep } from './create_pin_step';
import { RestoreFormStep } from './restore_form_step';
import { emptyRestoreInput } from './restore_input';
import type { RestoreWalletBloc } from './restore_wallet_bloc';
import { RestoreWalletPinDropped, RestoreWalletSubmitted } from './restore_wallet_event';
import { WaitingStep } from './waiting_step';

interface RestoreWalletViewProps {
  readonly bloc: RestoreWalletBloc;
  readonly onDone: () => void;
  readonly onLocked: () => void;
  readonly onBack: () => void;
}

/** The phrase first, then the two entries of a new PIN where the app has none yet. */
export function RestoreWalletView({ bloc, onDone, onLocked, onBack }: RestoreWalletViewProps) {
  const state = useBlocState(bloc, (state) => state);
  const { status, skipPin, errorKind, errorMessage } = state;
  // Held here because the form is unmounted during the PIN steps and must come back filled.
  const [input, setInput] = useState(emptyRestoreInput);
  const [stage, setStage] = useState<'form' | 'pin'>('form');
  // Null during the first entry, and set while it is to be confirmed.
  const [firstPin, setFirstPin] = useState<string | null>(null);

  const showForm = () => {
    setStage('form');
    setFirstPin(null);
  };
  useBlocListener(bloc, (state, previous) => {
    // The count is compared, as the same message can come twice in a row. A mismatch stays with
    // the PIN, where it can be corrected; any other refusal is about the form or the whole try,
    // and clears the first PIN as well.
    if (state.rejections !== previous.rejections && state.errorKind !== 'pinMismatch') {
      showForm();
    }
    if (state.status === 'locked') {
      onLocked();
    } else if (state.status === 'restored' && previous.status !== 'restored' && state.skipPin) {
      onDone();
    }
  });

  // False from the start of the restore on, which takes away every way back.
  const isAsking = status === 'editing' || status === 'failure';
  const dropPin = () => {
    setFirstPin(null);
    bloc.add(new RestoreWalletPinDropped());
  };
  const stepBack = firstPin === null ? showForm : dropPin;
  // The page can be left only from the form. In the PIN steps, going back leads from the
  // confirmation to the first entry, and from there to the form.
  usePopScope(isAsking && stage === 'form', () => isAsking && stepBack());

  const submit = (pin: string, confirmPin: string) => {
    const { birthdayHeight, ...typed } = input;
    // Number('') is 0, which the bloc would take for a typed height and prefer to the date. Empty
    // must become null.
    const restoreHeight = birthdayHeight === '' ? null : Number(birthdayHeight);
    bloc.add(new RestoreWalletSubmitted({ ...typed, restoreHeight, pin, confirmPin }));
  };
  const body = () => {
    // Where the PIN is new, the offer comes before the exit and calls onDone itself. With skipPin
    // the listener does that, and the waiting step fills the time until the page is gone.
    if (status === 'restored' && !skipPin) {
      return <BiometricOffer onDone={onDone} />;
    }
    if (status === 'restored' || status === 'locked') {
      return <WaitingStep />;
    }
    if (stage === 'pin') {
      return (
        <CreatePinStep
          firstPin={firstPin}
          errorMessage={errorKind === 'pinMismatch' ? errorMessage : null}
          busyLabel={status === 'restoring' ? AddWalletMessages.restoring : null}
          onChosen={setFirstPin}
          onConfirmed={submit}
        />
      );
    }
    // Changes are merged into the latest input and not into the one of this render, so that two in
    // quick succession both count.
    return (
      <SensitiveScreen>
        <KeepsText isFilled={input.phrase !== ''}>
          <RestoreFormStep
            state={state}
            input={input}
            onChanged={(changes) => setInput((input) => ({ ...input, ...changes }))}
            onNext={() => (skipPin ? submit('', '') : setStage('pin'))}
          />
        </KeepsText>
      </SensitiveScreen>
    );
  };
  return (
    <GlassScaffold
      // The PIN steps have a background of their own that goes up to the edge.
      safeArea={stage === 'form'}
      appBar={<StepAppBar onBack={isAsking ? (stage === 'form' ? onBack : stepBack) : null} />}
    >
      {body()}
    </GlassScaffold>
  );
}
