/*
 * Draws the page that the setup state calls for and keeps nothing itself. The state comes in
 * through props and goes on down to the step pages, while what the person does leaves through the
 * callbacks in `actions`. Loading is looked at before the step, so no step page is drawn from the
 * empty values that the initial state holds.
 */
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { DuressMessages } from '#/l10n/duress_messages';
import { duressFundingIsPublic } from '../../domain/duress_funding';
import { BiometricsStep } from './biometrics_step';
import { DecoysStep } from './decoys_step';
import { DoneStep } from './done_step';
import type { DuressSetupActions } from './duress_setup_actions';
import type { DuressSetupState } from './duress_setup_state';
import { IntroStep } from './intro_step';
import { PinStep } from './pin_step';
import { setupPosition } from './setup_position';
import { CreatingStep, WaitingStep } from './working_step';

interface DuressSetupViewProps {
  readonly state: DuressSetupState;
  readonly actions: DuressSetupActions;
}

export function DuressSetupView({ state, actions }: DuressSetupViewProps) {
  const { mode, step, picked } = state;
  if (state.loading) {
    return <WaitingStep onBack={actions.back} />;
  }
  switch (step) {
    case 'intro':
      return (
        <IntroStep
          key={step}
          hasDecoys={mode === 'turnOn'}
          position={setupPosition(state)}
          onBack={actions.back}
          onStart={actions.start}
        />
      );
    // No `key` here: the page stays mounted from one PIN step to the next, and only the entry
    // inside it, which is keyed by step, starts afresh.
    case 'currentPin':
    case 'pin':
    case 'confirm':
      return <PinStep state={state} actions={actions} />;
    case 'decoys':
      return <DecoysStep key={step} state={state} actions={actions} />;
    case 'biometrics':
      return (
        <BiometricsStep
          key={step}
          kind={state.biometricKind}
          hasFailed={state.failed}
          position={setupPosition(state)}
          onBack={actions.back}
          onChoose={actions.chooseBiometrics}
        />
      );
    // Just 'create' has wallets to count off. The other modes get a plain waiting page, here
    // without `onBack`, unlike the one shown while loading.
    case 'working':
      return mode === 'create' ? (
        <CreatingStep key={step} wallets={picked} created={state.created} />
      ) : (
        <WaitingStep key={step} />
      );
    // Funding is looked at for 'create' alone, where `picked` holds the wallets chosen in this
    // run.
    case 'done':
      // A changed PIN needs no page of its own: the setup closes.
      return mode === 'changePin' ? (
        <ZareriScaffold title={DuressMessages.duressMode}>{null}</ZareriScaffold>
      ) : (
        <DoneStep
          key={step}
          decoyCount={state.decoyCount}
          isFundingPublic={mode === 'create' && picked.some(({ coin }) => duressFundingIsPublic(coin))}
          backupProvider={state.backupProvider}
          onDone={actions.finish}
        />
      );
  }
}
