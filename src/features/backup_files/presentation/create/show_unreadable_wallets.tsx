/*
 * Names the wallets that couldn't be read and waits until the user decides whether to go on
 * without them. The buttons close the alert's route with true or false, and that value becomes the
 * answer of the promise. Nothing is exported here; the caller acts on the answer.
 */
import { AppAlert, type AppAlertAction } from '#/design_system/alerts/app_alert';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { BackupMessages } from '#/l10n/backup_messages';
import type { Router } from '#/toolkit/navigation/router';
import styles from './show_unreadable_wallets.module.css';

/** Answers whether to back up the others. Where there are none, there is nothing to choose. */
export async function showUnreadableWallets(
  router: Router,
  names: readonly string[],
  readable: number,
): Promise<boolean> {
  const title = BackupMessages.backupUnreadableTitle(names.length);
  const goesOn = await showAppAlert<boolean>(
    router,
    (route) => {
      // With wallets left to back up, this button cancels. With `readable` at 0 it is the only one
      // and merely says done, but it closes with false as well.
      const cancel: AppAlertAction = {
        label: readable > 0 ? BackupMessages.cancel : BackupMessages.done,
        style: 'neutral',
        viewKey: 'backup_unreadable_cancel',
        onPressed: () => route.close(false),
      };
      const proceed: AppAlertAction = {
        label: BackupMessages.backUpOthers,
        style: 'preferred',
        viewKey: 'backup_unreadable_others',
        onPressed: () => route.close(true),
      };
      // For two names and `readable` at 3 both buttons show; for two names and 0 only the first
      // does.
      return <UnreadableWallets names={names} actions={readable > 0 ? [cancel, proceed] : [cancel]} />;
    },
    { label: title, barrierDismissible: false },
  );
  // A route closed without a value counts as no.
  return goesOn ?? false;
}

interface UnreadableWalletsProps {
  readonly names: readonly string[];
  readonly actions: readonly AppAlertAction[];
}

export function UnreadableWallets({ names, actions }: UnreadableWalletsProps) {
  return (
    <AppAlert
      title={BackupMessages.backupUnreadableTitle(names.length)}
      viewKey="backup_unreadable"
      actions={actions}
      content={
        <ul className={styles.names}>
          {names.map((name, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: Two wallets may have one name, and the list never changes.
            <li key={index}>
              <bdi>{name}</bdi>
            </li>
          ))}
        </ul>
      }
    />
  );
}
