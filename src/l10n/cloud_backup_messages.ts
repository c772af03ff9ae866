import { unlessFolder } from './cloud_folder';
import { plural } from './plural';
import { WalletMessages } from './wallet_messages';

export const CloudBackupMessages = {
  title: 'Cloud Backup',
  signedIn: 'Signed in on this phone',
  unavailable: "Cloud backup isn't available on this device.",
  keepOpen: 'Keep the app open until this finishes.',
  backUpNow: 'Back up now',
  check: 'Check backup',
  cancel: 'Cancel',

  walletsInBackup: 'Wallets in this backup',
  noWallets: 'No wallets in the backup yet.',
  unreadable: "Couldn't read the backup right now.",
  notInBackup: 'Not in the backup yet',
  removedFromBackup: 'Removed from backup',
  removedNote:
    'These wallets stay out of the backup until you add them back. Keep their seed phrases written down.',
  unnamedWallet: 'Wallet',
  more: (wallet: string) => `More about ${wallet}`,

  onThisPhone: 'On this phone',
  onOtherPhone: 'From another phone',
  archived: 'Deleted from the app, still in backup',
  needsNewerApp: 'Needs a newer app version',
  needsMainnet: 'Mainnet wallet — needs a mainnet build',
  needsTestnet: 'Testnet wallet — needs a testnet build',

  coverage: {
    notCaptured: 'Not captured yet',
    captured: 'Waiting to upload',
    published: '',
    needsPassphrase: 'Needs its passphrase',
    skipped: 'Removed from backup',
    failed: "Couldn't read this wallet's seed",
    deferred: 'Backs up once recovery finishes',
  },

  removeWallet: 'Remove from backup',
  restoreWallet: 'Restore to this phone',
  addBack: 'Add back to backup',

  goodToKnow: 'Good to know',
  disclosurePassphrase: 'Wallets that use a passphrase are backed up together with it.',
  disclosurePhrases: 'Your written-down seed phrases still work and remain the backup of last resort.',

  eraseTitle: 'Delete the whole backup?',
  eraseConfirm: 'Delete backup',

  confirmTitle: 'Confirm it is you',
  confirmBody: 'Enter your PIN to continue.',
  verifying: 'Verifying…',

  notBackedUp: 'Not backed up yet',
  changesWaiting: 'Changes waiting to back up',
  lastTryFailed: "The last backup didn't go through.",
  otherPassword:
    "Another computer keeps its backup in the same folder under another password, and yours doesn't bring its wallets back. Start both with the same RIVEVIR_CLOUD_PASSWORD.",
  soon: 'soon',

  busy: {
    enabling: 'Turning on…',
    disabling: 'Turning off…',
    backingUp: 'Backing up…',
    checking: 'Checking backup…',
    removing: 'Removing from backup…',
    addingBack: 'Adding to backup…',
    restoring: 'Restoring to this phone…',
    erasing: 'Deleting backup…',
  },

  notices: {
    enabled: 'Cloud backup is on.',
    backedUp: 'Backed up.',
    upToDate: 'Already up to date.',
    checked: 'Backup checked.',
    walletRemoved: 'Wallet removed from the backup.',
    walletAddedBack: 'Wallet added back to the backup.',
    walletRestored: 'Wallet restored to this phone.',
    walletAlreadyOnPhone: 'This wallet is already on this phone.',
    erased: 'Backup deleted.',
  },

  errors: {
    wrongPin: 'Incorrect PIN',
    wrongPassword:
      'Your cloud folder has another password. Start the app with the right one as RIVEVIR_CLOUD_PASSWORD.',
    offline: "You're offline. Connect to the internet and try again.",
    /** The device's own, where the cloud may have room. */
    diskFull: WalletMessages.diskFull,
    needsNewerApp: 'The backup was made with a newer version of this app. Update the app to keep backing up.',
    cancelled: 'Sign-in was cancelled.',
    engineBusy: 'The wallet is busy right now. Try again in a moment.',
    restoreFailed:
      "This wallet couldn't be restored to this phone. Try again, or enter its seed phrase by hand.",
    walletGone: 'This wallet is no longer in the backup.',
    generic: 'Something went wrong. Try again.',
  },
  unreachable,
  freeSpace: 'Free up space there, then back up again.',

  cloudBackupAccountCaption: unlessFolder((provider) => `${provider} account`, 'Your cloud folder'),
  cloudBackupAddBackBody: (provider: string) =>
    `Its seed phrase is encrypted and stored in ${provider} again, and your other phones treat it as backed up.`,
  cloudBackupBusyCapturing: (current: number, total: number) => `Backing up wallet ${current} of ${total}…`,
  cloudBackupDisclosureAccount: unlessFolder(
    (provider) =>
      `Anyone who can sign in to your ${provider} account on a phone could restore these wallets. Protect that account with a strong password and two-factor sign-in.`,
    'Anyone who has this folder and its password can restore these wallets. A new computer needs both, so write the password down: nobody can bring it back.',
  ),
  cloudBackupDisclosureOff: (provider: string) =>
    `Turning backup off on this phone keeps the backup in ${provider}. Use Delete backup to remove it.`,
  cloudBackupErase: (provider: string) => `Delete backup from ${provider}`,
  cloudBackupEraseBody: (provider: string) =>
    `Everything this app keeps in ${provider} is deleted: every seed phrase, contact and setting, from every phone. Your wallets stay on this phone. Cloud backup turns off; turn it on again later to start a fresh backup.`,
  cloudBackupErrorAccountChanged: unlessFolder(
    (provider) =>
      `This phone is signed in to a different ${provider} account than the one the backup was made with. Turn cloud backup off and on again to use this account.`,
    'The backup was made in another folder than this one. Turn cloud backup off and on again to use this folder.',
  ),
  cloudBackupErrorAuthRevoked: (provider: string) =>
    `This app's access to ${provider} was removed. Turn cloud backup off and on again to reconnect.`,
  cloudBackupErrorNoAccount: (provider: string) =>
    `Sign in to ${provider} on this phone to use cloud backup.`,
  cloudBackupErrorQuota: unlessFolder(
    (provider) => `Your ${provider} storage is full.`,
    'The disk with your cloud folder is full.',
  ),
  cloudBackupErrorUnreachable: unlessFolder(
    unreachable,
    "Your cloud folder can't be reached right now. If it's on a drive of its own, connect that. If the backup in it was deleted, turn cloud backup off and on again to start a new one.",
  ),
  cloudBackupErrorRemoteDeleted: (provider: string) =>
    `The backup was deleted from ${provider}. Turn cloud backup off and on again to start a new one.`,
  cloudBackupErrorRestricted: unlessFolder(
    (provider) => `${capitalised(provider)} isn't available to this app. Check your ${provider} settings.`,
    "This app may not write to your cloud folder. Check the folder's permissions.",
  ),
  cloudBackupExplainer: unlessFolder(
    (provider) =>
      `Keeps an encrypted copy of your wallets in ${provider}. Only a phone signed in to your ${provider} account can unlock it, so a new phone can bring every wallet back.`,
    'Keeps an encrypted copy of your wallets in your cloud folder. With that folder and its password a new computer can bring every wallet back; without the password nobody can.',
  ),
  cloudBackupInHours: (hours: number) => `in ${hours}h`,
  cloudBackupInMinutes: (minutes: number) => `in ${minutes}m`,
  cloudBackupNotConfigured: (provider: string) =>
    `This version of the app can't sign in to ${provider} yet. Update the app, or contact support.`,
  cloudBackupNoticeDisabled: (provider: string) =>
    `Cloud backup is off on this phone. The backup stays in ${provider}.`,
  cloudBackupOfferDoneBody: unlessFolder(
    (provider) => `This wallet is in your ${provider} backup. Cloud Backup keeps it up to date from now on.`,
    'This wallet is in your cloud folder now. Cloud Backup keeps it up to date from now on.',
  ),
  cloudBackupOfferDoneTitle: (provider: string) => `Backed up to ${provider}`,
  cloudBackupOfferTitle: (provider: string) => `Back up to ${provider}?`,
  cloudBackupOfferWorking: (provider: string) => `Backing up to ${provider}…`,
  cloudBackupRemoveWalletBody: (provider: string) =>
    `If you remove it, its seed phrase is deleted from ${provider} for good and won't be backed up again from any of your phones. The wallet itself stays where it is. Make sure its seed phrase is written down first.`,
  cloudBackupRestoreWalletBody: (provider: string) =>
    `The wallet is recreated on this phone from the seed phrase kept in ${provider}, and its balance and history are recovered from the network. Nothing is removed from the backup.`,
  cloudBackupStatusLastBackedUp: (when: string) => `Last backed up ${when.toLowerCase()}`,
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

function unreachable(provider: string): string {
  return `${capitalised(provider)} can't be reached right now. Try again in a moment.`;
}

/** A sentence may begin with "the cloud". */
function capitalised(provider: string): string {
  return provider.charAt(0).toUpperCase() + provider.slice(1);
}
