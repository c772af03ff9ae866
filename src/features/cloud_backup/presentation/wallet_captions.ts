/*
 * Finds the two short texts that describe a wallet in a list: its coin, and where it is or how its
 * backup stands. Wallets read from the backup and wallets known locally have different sources but
 * end in the same shape, so one kind of row can show both.
 */
import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import type { WalletBackupStatus } from '#/core/backup/sync/wallet_backup_status';
import { CoinType } from '#/core/coins/coin_type';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';

/** "Bitcoin · On this phone" */
export interface WalletCaption {
  readonly caption: string;
  readonly detail: string;
}

export function captionOfBackedUp(wallet: BackedUpWallet): WalletCaption {
  // A coin that isn't known here has no coin object, so the name stored in the backup stands in
  // for its display name.
  return { caption: wallet.coin?.displayName ?? wallet.coinName, detail: whereItIs(wallet) };
}

function whereItIs({ archived, network, onThisDevice, unknownCause }: BackedUpWallet): string {
  // The causes come before the place, because a wallet that can't be used here needs that said
  // first. An archived wallet that is also on this device reads as on this phone.
  if (unknownCause === 'wrongNetwork') {
    return network === 'mainnet' ? CloudBackupMessages.needsMainnet : CloudBackupMessages.needsTestnet;
  }
  if (unknownCause) {
    return CloudBackupMessages.needsNewerApp;
  }
  if (onThisDevice) {
    return CloudBackupMessages.onThisPhone;
  }
  return archived ? CloudBackupMessages.archived : CloudBackupMessages.onOtherPhone;
}

export function captionOfLocal({ coverage, isRemovedByUser }: WalletBackupStatus): WalletCaption {
  const { coin, state } = coverage;
  const { coverage: texts, removedFromBackup } = CloudBackupMessages;
  return {
    caption: CoinType[coin].displayName,
    detail: isRemovedByUser ? removedFromBackup : texts[state],
  };
}
