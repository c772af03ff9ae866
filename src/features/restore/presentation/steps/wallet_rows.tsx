/*
 * Draws two lists of wallets with the same kind of row, those in a backup and those that couldn't
 * be restored. The first takes its captions from the state of each item, the second from the
 * reason of each failure. Failures come with a fingerprint alone, so their names and coins are
 * looked up in the items.
 */
import { CheckCircleIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { BackupRow } from '#/features/cloud_backup/presentation/backup_row';
import { CoinTile } from '#/features/cloud_backup/presentation/coin_tile';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { CloudRestoreItem } from '../cloud_restore_state';
import styles from './wallet_rows.module.css';

/** The wallets of a backup. */
export function WalletRows({ items }: { items: readonly CloudRestoreItem[] }) {
  // The fingerprint is both the React key and part of the view key, so it has to be unique within
  // `items`.
  return (
    <SettingsSection>
      {items.map((item) => (
        <BackupRow
          key={item.fingerprint}
          leading={<CoinTile coin={item.coin} coinName={item.coin.name} />}
          title={item.displayName}
          caption={captionOf(item)}
          tone={item.alreadyOnPhone ? 'dim' : 'quiet'}
          trailing={
            item.alreadyOnPhone && (
              <span className={styles.here}>
                <CheckCircleIcon size={20} />
              </span>
            )
          }
          viewKey={`cloud_restore_wallet_${item.fingerprint}`}
        />
      ))}
    </SettingsSection>
  );
}

/**
 * Being on the phone outranks being deleted: an item with both flags reads as already here. The
 * name of the coin shows when neither is set.
 */
function captionOf({ alreadyOnPhone, coin, isDeleted }: CloudRestoreItem): string {
  if (alreadyOnPhone) {
    return CloudRestoreMessages.alreadyHere;
  }
  return isDeleted ? CloudBackupMessages.archived : coin.displayName;
}

interface FailedRowsProps {
  /** Fingerprint to the reason. */
  readonly failed: ReadonlyMap<string, string>;
  readonly items: readonly CloudRestoreItem[];
}

export function FailedRows({ failed, items }: FailedRowsProps) {
  return (
    <SettingsSection>
      {[...failed].map(([fingerprint, reason]) => {
        // There may be no item for a fingerprint. The row is still shown then, unnamed and without
        // a coin, so its failure isn't lost.
        const item = items.find((item) => item.fingerprint === fingerprint);
        return (
          <BackupRow
            key={fingerprint}
            leading={<CoinTile coin={item?.coin ?? null} coinName={item?.coin.name ?? ''} />}
            title={item?.displayName ?? CloudRestoreMessages.unnamed}
            caption={reasonOf(reason)}
            tone="warning"
            viewKey={`cloud_restore_failed_${fingerprint}`}
          />
        );
      })}
    </SettingsSection>
  );
}

/**
 * The lookup needs the whole reason to match, so a reworded one loses its caption here and falls
 * back to the general text. The two wallet messages are shown as they are.
 */
const captions: Readonly<Record<string, string>> = {
  'restores to a different wallet': CloudRestoreMessages.reasons.otherWallet,
  'no longer in the backup': CloudRestoreMessages.reasons.gone,
  [WalletMessages.stillStopping]: WalletMessages.stillStopping,
  [WalletMessages.diskFull]: WalletMessages.diskFull,
};

/** Most reasons are written for the log. */
function reasonOf(reason: string): string {
  // 'wallet id is taken', for example, has no entry and becomes `reasons.failed`.
  return captions[reason] ?? CloudRestoreMessages.reasons.failed;
}
