import { plural } from './plural';

export const CloudBackupMessages = {
  cloudBackupAccountCaption: (provider: string) => `${provider} account`,
  cloudBackupAddBackBody: (provider: string) =>
    `Its seed phrase is encrypted and stored in ${provider} again, and your other phones treat it as backed up.`,
  cloudBackupBusyCapturing: (current: number, total: number) => `Backing up wallet ${current} of ${total}…`,
  cloudBackupDisclosureAccount: (provider: string) =>
    `Anyone who can sign in to your ${provider} account on a phone could restore these wallets. Protect that account with a strong password and two-factor sign-in.`,
  cloudBackupDisclosureOff: (provider: string) =>
    `Turning backup off on this phone keeps the backup in ${provider}. Use Delete backup to remove it.`,
  cloudBackupErase: (provider: string) => `Delete backup from ${provider}`,
  cloudBackupEraseBody: (provider: string) =>
    `Everything this app keeps in ${provider} is deleted: every seed phrase, contact and setting, from every phone. Your wallets stay on this phone. Cloud backup turns off; turn it on again later to start a fresh backup.`,
  cloudBackupErrorAccountChanged: (provider: string) =>
    `This phone is signed in to a different ${provider} account than the one the backup was made with. Turn cloud backup off and on again to use this account.`,
  cloudBackupErrorAuthRevoked: (provider: string) =>
    `This app's access to ${provider} was removed. Turn cloud backup off and on again to reconnect.`,
  cloudBackupErrorNoAccount: (provider: string) =>
    `Sign in to ${provider} on this phone to use cloud backup.`,
  cloudBackupErrorQuota: (provider: string) => `Your ${provider} storage is full.`,
  cloudBackupErrorRemoteDeleted: (provider: string) =>
    `The backup was deleted from ${provider}. Turn cloud backup off and on again to start a new one.`,
  cloudBackupErrorRestricted: (provider: string) =>
    `${provider} isn't available to this app. Check your ${provider} settings.`,
  cloudBackupExplainer: (provider: string) =>
    `Keeps an encrypted copy of your wallets in ${provider}. Only a phone signed in to your ${provider} account can unlock it, so a new phone can bring every wallet back.`,
  cloudBackupInHours: (hours: number) => `in ${hours}h`,
  cloudBackupInMinutes: (minutes: number) => `in ${minutes}m`,
  cloudBackupNotConfigured: (provider: string) =>
    `This version of the app can't sign in to ${provider} yet. Update the app, or contact support.`,
  cloudBackupNoticeDisabled: (provider: string) =>
    `Cloud backup is off on this phone. The backup stays in ${provider}.`,
  cloudBackupOfferDoneBody: (provider: string) =>
    `This wallet is in your ${provider} backup. Cloud Backup keeps it up to date from now on.`,
  cloudBackupOfferDoneTitle: (provider: string) => `Backed up to ${provider}`,
  cloudBackupOfferTitle: (provider: string) => `Back up to ${provider}?`,
  cloudBackupOfferWorking: (provider: string) => `Backing up to ${provider}…`,
  cloudBackupRemoveWalletBody: (provider: string) =>
    `Its seed phrase is deleted from ${provider} for good and won't be backed up again from any of your phones. The wallet itself stays where it is. Make sure its seed phrase is written down first.`,
  cloudBackupRestoreWalletBody: (provider: string) =>
    `The wallet is recreated on this phone from the seed phrase kept in ${provider}, and its balance and history are recovered from the network. Nothing is removed from the backup.`,
  cloudBackupStatusLastBackedUp: (when: string) => `Last backed up ${when}`,
  cloudBackupStatusRetrying: (when: string) => `Will retry ${when}`,
  cloudBackupStatusWalletsDeferred: (count: number) =>
    plural(count, {
      one: '1 wallet backs up once it finishes recovering',
      other: `${count} wallets back up once they finish recovering`,
    }),
  cloudBackupStatusWalletsNeedAttention: (count: number) =>
    plural(count, { one: "1 wallet couldn't be backed up", other: `${count} wallets couldn't be backed up` }),
  cloudBackupStatusWalletsWaiting: (count: number) =>
    plural(count, { one: '1 wallet waiting to back up', other: `${count} wallets waiting to back up` }),
  cloudBackupToggleLabel: (provider: string) => `Back up to ${provider}`,
} as const;
