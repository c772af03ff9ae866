/*
 * Tells the user that the backup is saved, under which name, and offers one button that calls
 * `onDone`. The name stands in a `bdi`, so that one written from right to left doesn't disturb the
 * text around it.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { CheckCircleFilledIcon } from '#/design_system/icons/icons';
import { StepFrame } from '#/design_system/steps/step_frame';
import { RestoreMessage } from '#/features/restore/presentation/steps/restore_message';
import { BackupMessages } from '#/l10n/backup_messages';
import styles from './saved_step.module.css';

interface SavedStepProps {
  /**
   * The name that was proposed to the system when the file was saved.
   */
  readonly fileName: string;
  readonly onDone: () => void;
}

export function SavedStep({ fileName, onDone }: SavedStepProps) {
  return (
    <StepFrame
      title=""
      actions={<ZareriCtaButton label={BackupMessages.done} viewKey="backup_done" onPressed={onDone} />}
    >
      <RestoreMessage
        icon={CheckCircleFilledIcon}
        tone="done"
        title={BackupMessages.saved}
        titleKey="backup_saved"
      >
        <p className={styles.name} data-key="backup_saved_name">
          <bdi>{fileName}</bdi>
        </p>
      </RestoreMessage>
    </StepFrame>
  );
}
