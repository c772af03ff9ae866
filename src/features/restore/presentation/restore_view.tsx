/*
 * Walks a person through a restore, from planning, review, PIN and progress to the summary or a
 * failure. The bloc's status picks the step, presses return to the bloc as events, and the exits
 * lead out of the flow. Once a restored wallet is being opened, useRestoredWallet takes over: its
 * exit screens are drawn ahead of whatever the status says. The steps' back buttons and the
 * system's back share one function.
 */
import { useState } from 'react';
import { providerName } from '#/core/backup/transport/provider_name';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import setupText from '#/design_system/steps/step_text.module.css';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { useKeepAwake } from '#/design_system/views/use_keep_awake';
import { BiometricOffer } from '#/features/onboarding/presentation/biometric_offer';
import { CreatePinStep } from '#/features/onboarding/presentation/create_pin_step';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import type { ScreenControl } from '#/platform/screen/screen_control';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useNow } from '#/toolkit/use_now';
import type { CloudRestoreBloc } from './cloud_restore_bloc';
import {
  CloudRestoreConfirmed,
  CloudRestorePinCancelled,
  CloudRestorePinSubmitted,
  CloudRestoreRetryRequested,
  CloudRestoreStopRequested,
} from './cloud_restore_event';
import type { RestoreExits } from './restore_exits';
import styles from './restore_view.module.css';
import { FailureStep } from './steps/failure_step';
import { PlanningStep } from './steps/planning_step';
import { ProgressStep } from './steps/progress_step';
import { ReviewStep } from './steps/review_step';
import { SummaryStep } from './steps/summary_step';
import { useRestoredWallet } from './use_restored_wallet';

interface RestoreViewProps {
  readonly bloc: CloudRestoreBloc;
  readonly exits: RestoreExits;
  readonly screen: Pick<ScreenControl, 'setKeepAwake'>;
  readonly fromFile?: boolean;
}

/** Leads from what a backup holds to the first restored wallet. */
export function RestoreView({ bloc, exits, screen, fromFile = false }: RestoreViewProps) {
  const state = useBlocState(bloc, (state) => state);
  const { pinCreatedHere, provider, status } = state;
  // Kept here and not in CreatePinStep, so that back can clear it and return to the first entry.
  const [firstPin, setFirstPin] = useState<string | null>(null);
  const { exit, error, open, finish } = useRestoredWallet(exits, pinCreatedHere);
  useKeepAwake(screen, status === 'restoring', 'CloudRestore');
  // Only the review step receives now, so the flag is on for that status alone.
  const now = useNow(status === 'review', 30_000);

  const confirm = async () => {
    // With nothing to restore, the open wallet needn't close, so the question is skipped. If the
    // answer is no, no event is sent and the review stays.
    if (state.toRestore.length === 0 || (await exits.mayCloseWallet())) {
      bloc.add(new CloudRestoreConfirmed());
    }
  };
  // Serves the failure step's retry and the summary's onContinue alike, so the bloc gets the same
  // event from both.
  const retry = () => bloc.add(new CloudRestoreRetryRequested());
  const back = () => {
    // In the PIN step, back undoes one entry at a time: a chosen first PIN is dropped and the step
    // stays, and the next back cancels the PIN in the bloc. In other steps it leaves the restore.
    if (status !== 'pin') {
      exits.leave();
    } else if (firstPin === null) {
      bloc.add(new CloudRestorePinCancelled());
    } else {
      setFirstPin(null);
    }
  };
  // A restore isn't left by accident, and after it there is a wallet to open.
  usePopScope(false, () => {
    // In these two, back does nothing: a running restore is ended through onStop, and the summary
    // has its own ways out.
    if (status !== 'restoring' && status !== 'done') {
      back();
    }
  });

  // Comes after the hooks, since React needs them called in the same order on each render, and
  // before the switch, since the status can still be 'done' while a wallet opens.
  if (exit === 'biometrics') {
    return (
      <GlassScaffold>
        <BiometricOffer onDone={finish} />
      </GlassScaffold>
    );
  }
  if (exit === 'opening') {
    return (
      <GlassScaffold>
        <div className={styles.opening}>
          <ProgressCircle />
          <p className={setupText.text} role="status">
            {CloudRestoreMessages.opening}
          </p>
        </div>
      </GlassScaffold>
    );
  }
  const title = fromFile
    ? CloudRestoreMessages.title
    : CloudRestoreMessages.cloudRestoreEntry(providerName(provider));
  switch (status) {
    case 'planning':
      return <PlanningStep key={status} state={state} title={title} fromFile={fromFile} onBack={back} />;
    case 'review':
      return (
        <ReviewStep
          key={status}
          state={state}
          title={title}
          now={now}
          onConfirm={() => void confirm()}
          onBack={back}
        />
      );
    case 'pin':
      // The first PIN goes only into local state. The bloc hears of it on confirmation, when both
      // entries are sent in one event.
      return (
        <GlassScaffold appBar={<StepAppBar onBack={back} />}>
          <CreatePinStep
            firstPin={firstPin}
            errorMessage={state.pinError}
            busyLabel={null}
            onChosen={setFirstPin}
            onConfirmed={(pin, confirmation) => bloc.add(new CloudRestorePinSubmitted({ pin, confirmation }))}
          />
        </GlassScaffold>
      );
    case 'restoring':
      return (
        <ProgressStep
          key={status}
          state={state}
          title={title}
          fromFile={fromFile}
          onStop={() => bloc.add(new CloudRestoreStopRequested())}
        />
      );
    case 'done':
      // onSetDuressPin is undefined if setUpDuress was left out or the app must be unlocked first.
      // Otherwise it opens the chosen wallet with thenDuress set.
      return (
        <SummaryStep
          key={status}
          state={state}
          title={title}
          fromFile={fromFile}
          openError={error}
          onOpen={(walletId) => void open(walletId)}
          onSetDuressPin={
            exits.setUpDuress && !exits.needsUnlock()
              ? (walletId) => void open(walletId, { thenDuress: true })
              : undefined
          }
          onContinue={retry}
          onLeave={exits.leave}
        />
      );
    case 'failed':
      // A failed state that names no failure is shown as 'generic'.
      return (
        <FailureStep
          key={status}
          failure={state.failure ?? 'generic'}
          provider={provider}
          title={title}
          fromFile={fromFile}
          onRetry={retry}
          onLeave={exits.leave}
        />
      );
  }
}
