/*
 * A three-dot button that opens the menu of one wallet, with that wallet's name in its label so
 * that screen readers can tell the rows apart.
 */
import { IconButton } from '#/design_system/controls/icon_button';
import { MoreHorizontalIcon } from '#/design_system/icons/icons';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import styles from './more_button.module.css';

interface MoreButtonProps {
  /** Whose menu it opens. */
  readonly wallet: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  /**
   * Must differ from row to row, as tests find the button by it.
   */
  readonly viewKey: string;
}

export function MoreButton({ wallet, onPressed, viewKey }: MoreButtonProps) {
  return (
    <IconButton
      label={CloudBackupMessages.more(wallet)}
      icon={MoreHorizontalIcon}
      className={styles.more}
      viewKey={viewKey}
      onPressed={onPressed}
    />
  );
}
