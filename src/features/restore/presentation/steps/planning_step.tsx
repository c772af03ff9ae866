/*
 * Shows a spinner until there is a total to measure against, and a progress bar from then on. For
 * a cloud backup a status line and a request for patience stand below it, while a file gets the
 * indicator alone.
 */
import { providerName } from '#/core/backup/transport/provider_name';
import { StepFrame } from '#/design_system/steps/step_frame';
import { StepNote } from '#/design_system/steps/step_note';
import setupText from '#/design_system/steps/step_text.module.css';
import { ProgressBar } from '#/design_system/views/progress_bar';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import type { CloudRestoreState } from '../cloud_restore_state';
import styles from './progress_step.module.css';

interface PlanningStepProps {
  readonly state: CloudRestoreState;
  readonly title: string;
  readonly fromFile: boolean;
  readonly onBack: () => void;
}

/** Until the backup is found and read. A file is there already. */
export function PlanningStep({ state, title, fromFile, onBack }: PlanningStepProps) {
  // A `planningTotal` of zero means that there is nothing to measure yet, and the check below also
  // keeps the division from giving NaN. With 3 of 12 done the bar gets 0.25.
  const { planningDone, planningTotal, provider } = state;
  // Needed even after the visible line has changed to `found`, because `data-room-for` goes on
  // carrying this text.
  const looking = CloudRestoreMessages.cloudRestorePlanning(providerName(provider));
  return (
    <StepFrame title={title} onBack={onBack}>
      <div className={setupText.centred}>
        {planningTotal > 0 ? (
          <div className={styles.bar} data-key="cloud_restore_reading">
            <ProgressBar value={planningDone / planningTotal} label={CloudRestoreMessages.found} />
          </div>
        ) : (
          <ProgressCircle />
        )}
        {!fromFile && (
          <>
            <p className={styles.search} role="status" data-room-for={looking}>
              <span>{planningTotal > 0 ? CloudRestoreMessages.found : looking}</span>
            </p>
            <StepNote text={CloudRestoreMessages.patience} tone="dim" />
          </>
        )}
      </div>
    </StepFrame>
  );
}
