/*
 * Draws the section of wallets held in the backup, together with the notes for loading, failure
 * and emptiness. Three values of the state decide what appears: whether the list was loaded,
 * whether reading it failed, and the list itself. A tap on a row's button hands the wallet to the
 * caller, which decides what to offer.
 */
import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import { StepNote } from '#/design_system/steps/step_note';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { BackupRow } from './backup_row';
import type { CloudBackupSettingsState } from './cloud_backup_settings_state';
import { CoinTile } from './coin_tile';
import { errorText } from './error_text';
import { MoreButton } from './more_button';
import styles from './remote_wallets.module.css';
import { captionOfBackedUp } from './wallet_captions';

interface RemoteWalletsProps {
  /**
   * Passed whole, because the loading flag, the error and the wallets have to be read together.
   */
  readonly state: CloudBackupSettingsState;
  readonly provider: string;
  readonly onMore: (wallet: BackedUpWallet) => void;
}

/** What the backup holds. When it can't be read, what it held before stays in sight. */
export function RemoteWallets({ state, provider, onMore }: RemoteWalletsProps) {
  // The blocks below aren't exclusive. Loaded with an error and three known wallets gives the
  // warning and then the three rows. Loaded with no error and no wallets gives the empty note. Not
  // loaded gives the spinner, with the warning under it if there is an error. The empty note
  // requires the absence of an error, since a list that couldn't be read doesn't prove the backup
  // empty.
  const { isBusy, remoteWallets, remoteWalletsError, remoteWalletsLoaded } = state;
  return (
    <SettingsSection title={CloudBackupMessages.walletsInBackup}>
      {!remoteWalletsLoaded && (
        <div className={styles.loading}>
          <ProgressCircle size={24} thickness={3} />
        </div>
      )}
      {remoteWalletsError && (
        <div className={styles.note}>
          <StepNote
            text={`${CloudBackupMessages.unreadable} ${errorText(remoteWalletsError, provider)}`}
            tone="warning"
            viewKey="cloud_backup_wallets_error"
          />
        </div>
      )}
      {remoteWalletsLoaded && !remoteWalletsError && remoteWallets.length === 0 && (
        <div className={styles.note}>
          <StepNote text={CloudBackupMessages.noWallets} viewKey="cloud_backup_wallets_empty" />
        </div>
      )}
      {remoteWalletsLoaded &&
        remoteWallets.map((wallet) => {
          // Only a missing name is replaced, so an empty one would be kept. The result serves both
          // the row's title and the button's label.
          const name = wallet.displayName ?? CloudBackupMessages.unnamedWallet;
          // The fingerprint identifies the row, because names may repeat and some wallets have
          // none. It also forms the view keys: for monero_1 the button is
          // cloud_backup_wallet_menu_monero_1. While work is running the button loses its handler
          // and is disabled.
          return (
            <BackupRow
              key={wallet.fingerprint}
              leading={<CoinTile coin={wallet.coin} coinName={wallet.coinName} />}
              title={name}
              {...captionOfBackedUp(wallet)}
              tone={wallet.unknownCause ? 'warning' : 'quiet'}
              viewKey={`cloud_backup_wallet_${wallet.fingerprint}`}
              trailing={
                <MoreButton
                  wallet={name}
                  viewKey={`cloud_backup_wallet_menu_${wallet.fingerprint}`}
                  onPressed={isBusy ? undefined : () => onMore(wallet)}
                />
              }
            />
          );
        })}
    </SettingsSection>
  );
}
