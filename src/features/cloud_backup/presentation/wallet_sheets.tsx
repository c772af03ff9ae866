/*
 * Builds the contents of the sheets for removing, restoring and adding back a wallet. Each
 * function only returns data, which showWalletActionSheet can display; nothing is changed in the
 * backup here. The provider's name goes into the body text.
 */
import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import type { WalletBackupStatus } from '#/core/backup/sync/wallet_backup_status';
import { CoinType } from '#/core/coins/coin_type';
import { CloudDownloadIcon, CloudOffIcon, CloudUploadIcon } from '#/design_system/icons/icons';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { BackupRow } from './backup_row';
import { CoinTile } from './coin_tile';
import type { WalletSheet } from './wallet_action_sheet';
import { captionOfBackedUp, captionOfLocal } from './wallet_captions';

/**
 * Shared by the two sheets that offer removal. The view key is missing on purpose, as each sheet
 * adds its own and the buttons stay distinguishable.
 */
const removal = { label: CloudBackupMessages.removeWallet, icon: CloudOffIcon, isDestructive: true };

/**
 * The name for the sheet and the title of the row come from one value, so what is heard and what
 * is seen agree, also for a wallet without a name.
 */
function headOf(wallet: BackedUpWallet): Pick<WalletSheet, 'name' | 'header'> {
  const { coin, coinName, displayName } = wallet;
  const name = displayName ?? CloudBackupMessages.unnamedWallet;
  const tile = <CoinTile coin={coin} coinName={coinName} />;
  return { name, header: <BackupRow leading={tile} title={name} {...captionOfBackedUp(wallet)} /> };
}

/**
 * Removal is the primary action here, but the secondary one in the restore sheet. Code that
 * handles the choice must not treat "primary" alike for both.
 */
export function removeSheet(wallet: BackedUpWallet, provider: string): WalletSheet {
  return {
    ...headOf(wallet),
    body: CloudBackupMessages.cloudBackupRemoveWalletBody(provider),
    primary: { ...removal, viewKey: 'cloud_backup_remove_confirm' },
  };
}

export function restoreSheet(wallet: BackedUpWallet, provider: string): WalletSheet {
  return {
    ...headOf(wallet),
    body: CloudBackupMessages.cloudBackupRestoreWalletBody(provider),
    primary: {
      label: CloudBackupMessages.restoreWallet,
      icon: CloudDownloadIcon,
      viewKey: 'cloud_backup_restore_wallet_confirm',
    },
    secondary: { ...removal, viewKey: 'cloud_backup_remove_secondary' },
  };
}

export function addBackSheet(wallet: WalletBackupStatus, provider: string): WalletSheet {
  const { coverage, displayName } = wallet;
  // A local wallet stores its coin by name, so the coin object is looked up first. A wallet from
  // the backup brings its own, which may be missing.
  const tile = <CoinTile coin={CoinType[coverage.coin]} coinName={coverage.coin} />;
  return {
    name: displayName,
    header: <BackupRow leading={tile} title={displayName} {...captionOfLocal(wallet)} />,
    body: CloudBackupMessages.cloudBackupAddBackBody(provider),
    primary: {
      label: CloudBackupMessages.addBack,
      icon: CloudUploadIcon,
      viewKey: 'cloud_backup_add_back_confirm',
    },
  };
}
