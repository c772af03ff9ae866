/*
 * Draws the content of the backup prompt and reports the answer through one callback. It keeps no
 * state and neither closes the sheet nor navigates: a button hands over its choice, or null for
 * the close button, and the caller closes the sheet with that value and opens the matching page.
 */
import { GlassButton } from '#/design_system/controls/glass_button';
import { IconButton } from '#/design_system/controls/icon_button';
import { CloseIcon, KeyIcon } from '#/design_system/icons/icons';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { BackupPromptMessages } from '#/l10n/backup_prompt_messages';
import { KitMessages } from '#/l10n/kit_messages';
import sheet from '../sheet.module.css';
import styles from './backup_prompt_view.module.css';

/**
 * Each value is a key of the locations in maybeShowBackupPrompt, so a new one does not compile
 * until it has a page there.
 */
export type BackupPromptChoice = 'showSeed' | 'cloudBackup';

interface BackupPromptViewProps {
  /** The wallet was never asked for before. */
  readonly isFirst: boolean;
  /** Null where this build has no cloud backup. */
  readonly cloudBackup: 'on' | 'off' | null;
  /**
   * Null comes from the close button and means that no page opens after the sheet.
   */
  readonly onChoose: (choice: BackupPromptChoice | null) => void;
}

/**
 * 'off' is a non-empty string, so it still draws the cloud button, with the label that offers to
 * turn the backup on. Only null removes the button.
 */
export function BackupPromptView({ isFirst, cloudBackup, onChoose }: BackupPromptViewProps) {
  return (
    <div className={styles.view}>
      <div className={styles.close}>
        <IconButton
          label={KitMessages.close}
          icon={CloseIcon}
          onPressed={() => onChoose(null)}
          viewKey="backup_prompt_close"
        />
      </div>
      <IconBadge icon={KeyIcon} />
      <h2 className={sheet.title} data-key="backup_prompt_title">
        {BackupPromptMessages.title}
      </h2>
      <p className={sheet.body}>{isFirst ? BackupPromptMessages.firstBody : BackupPromptMessages.body}</p>
      <div className={sheet.actions}>
        <GlassButton
          label={BackupPromptMessages.showSeed}
          expand
          onPressed={() => onChoose('showSeed')}
          viewKey="backup_prompt_show_seed"
        />
        {cloudBackup && (
          <GlassButton
            label={
              cloudBackup === 'on'
                ? BackupPromptMessages.checkCloudBackup
                : BackupPromptMessages.turnOnCloudBackup
            }
            variant="secondary"
            expand
            onPressed={() => onChoose('cloudBackup')}
            viewKey="backup_prompt_cloud"
          />
        )}
      </div>
    </div>
  );
}
