/*
 * Draws a sync pass as an ordered list of three steps. The stage is mapped to a step index, and
 * each step compares its own index with that one to choose its icon and attributes: earlier steps
 * are checked, the current one is filled and later ones are empty.
 */
import type { SyncStage } from '#/core/wallet/sync_status';
import { CheckCircleFilledIcon, RadioEmptyIcon, RadioFilledIcon } from '#/design_system/icons/icons';
import { SyncDetailsMessages } from '#/l10n/sync_details_messages';
import styles from './sync_steps.module.css';

const steps = [SyncDetailsMessages.stepConnect, SyncDetailsMessages.stepScan, SyncDetailsMessages.stepUpdate];

/**
 * The values are indexes into `steps` and must follow its order. Three stages share index 1, so
 * moving between them leaves the list as it is.
 */
const stepOf: Record<SyncStage, number> = {
  connecting: 0,
  waitingForBlocks: 1,
  gettingBlocks: 1,
  checkingBlocks: 1,
  updatingBalance: 2,
};

interface SyncStepsProps {
  readonly stage: SyncStage;
  readonly color: string;
}

/** The steps of a pass, with the one that runs. */
export function SyncSteps({ stage, color }: SyncStepsProps) {
  const current = stepOf[stage];
  return (
    <ol className={styles.steps} style={{ '--done': color }}>
      {steps.map((label, index) => {
        const isCurrent = index === current;
        const StepIcon = isCurrent
          ? RadioFilledIcon
          : index < current
            ? CheckCircleFilledIcon
            : RadioEmptyIcon;
        return (
          <li
            key={label}
            className={styles.step}
            aria-current={isCurrent ? 'step' : undefined}
            data-later={index > current}
          >
            <StepIcon size={20} />
            {label}
          </li>
        );
      })}
    </ol>
  );
}
