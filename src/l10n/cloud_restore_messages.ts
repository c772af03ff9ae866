import { unlessFolder } from './cloud_folder';
import { plural } from './plural';

export const CloudRestoreMessages = {
  title: 'Restore Backup',
  found: 'Backup found. Reading it…',
  patience: 'This can take a couple of minutes. Please keep the app open.',

  backedUpNow: 'Backed up just now',
  olderThanLatest:
    "The latest backup couldn't be read, so an older one is used. Anything added since may be missing.",
  scansAfterwards:
    'Monero, Zano and Zcash wallets scan the chain after restoring, so balances take a while to appear.',
  alreadyHere: 'Already on this phone',
  extras: {
    contacts: 'contacts',
    tx_notes: 'transaction notes',
    swaps: 'swap history',
    bookmarks: 'bookmarks',
    others: 'settings',
  },
  continueRestore: 'Continue restore',

  bringingBackData: 'Bringing back your contacts and settings…',
  keepOpen: 'Keep the app open. You can stop between wallets and continue later.',
  keepOpenForFile: 'Keep the app open. If it stops, open the file again to get the rest.',
  keepOpenToTheEnd: 'Keep the app open until this finishes.',
  stop: 'Stop after this wallet',
  stopping: 'Stopping after this wallet…',

  stopped: 'Restore stopped',
  dataIncomplete: "Your wallets are restored, but some app data couldn't be added.",
  dataMissing: "Some app data couldn't be added.",
  dataRestored: 'App data restored',
  backupIsOn: 'Cloud backup is on for this phone.',
  decoysOff:
    "They're back on this phone, with duress mode off. Set a duress PIN to turn it on, or do it later in Settings.",
  setDuressPin: 'Set duress PIN',
  addByHand: 'You can add these by hand with their seed phrase.',
  reasons: {
    otherWallet: 'Restores to a different wallet',
    gone: 'No longer in the backup',
    failed: "Couldn't be made on this phone",
  },
  unnamed: '—',
  openWallet: 'Open wallet',
  opening: 'Opening your wallet…',
  back: 'Back',
  tryAgain: 'Try again',

  failures: {
    title: "Couldn't restore",
    noBackup: 'No backup found',
    emptyFile: 'There are no wallets in this backup.',
    updateApp: 'Update the app to restore',
    needsNewerApp: 'This backup was made with a newer version of the app than the one installed.',
    offline: "You're offline. Connect to the internet and try again.",
    cancelled: 'Sign-in was cancelled.',
    engineBusy: 'The wallet is busy right now. Try again in a moment.',
    generic: 'Something went wrong. Try again.',
  },

  cloudRestoreBackedUp: (when: string) => `Backed up ${when}`,
  cloudRestoreButton: (count: number) =>
    plural(count, { zero: 'Restore data', one: 'Restore 1 wallet', other: `Restore ${count} wallets` }),
  cloudRestoreDecoysTitle: (count: number) =>
    plural(count, {
      one: 'Your backup includes 1 decoy wallet',
      other: `Your backup includes ${count} decoy wallets`,
    }),
  cloudRestoreDoneAlreadyHere: (count: number) =>
    plural(count, {
      one: '1 wallet was already on this phone.',
      other: `${count} wallets were already on this phone.`,
    }),
  cloudRestoreDoneEnrolLater: (provider: string) =>
    `Your wallets are restored. Connecting this phone to the backup didn't finish; it will be retried next time you open Restore from ${provider}.`,
  cloudRestoreDoneStoppedBody: (count: number, fromFile: boolean) =>
    `${plural(count, { zero: 'Nothing was restored yet.', one: '1 wallet is on this phone.', other: `${count} wallets are on this phone.` })} ${fromFile ? 'Open the file again to get the rest.' : 'Come back to continue the rest.'}`,
  cloudRestoreDoneTitle: (count: number) =>
    plural(count, {
      zero: 'Nothing was restored',
      one: '1 wallet restored',
      other: `${count} wallets restored`,
    }),
  cloudRestoreEntry: (provider: string) => `Restore from ${provider}`,
  cloudRestoreExtrasJoin: (first: string, last: string) => `${first} and ${last}`,
  cloudRestoreExtrasLine: (extras: string) => `Also restores your ${extras}.`,
  cloudRestoreFailedHeading: (count: number) =>
    plural(count, { one: "1 wallet couldn't be restored", other: `${count} wallets couldn't be restored` }),
  cloudRestoreFoundTitle: (count: number) =>
    plural(count, { one: '1 wallet found', other: `${count} wallets found` }),
  cloudRestoreNothingFoundBody: unlessFolder(
    (provider) =>
      `There's no wallet backup in this ${provider} account. If you backed up from another phone, make sure this one is signed in to the same account.`,
    "There's no wallet backup in your cloud folder. If you backed up on another computer, its files may still be on their way.",
  ),
  cloudRestorePlanning: (provider: string) => `Looking for a backup in ${provider}…`,
  cloudRestoreProgressWallets: (current: number, total: number) => `Restoring wallet ${current} of ${total}`,
  cloudRestoreResumeCount: (restored: number, total: number) =>
    `${restored} of ${total} wallets on this phone.`,
  cloudRestoreResumeNote: (count: number) =>
    `${plural(count, { one: '1 wallet was already restored last time.', other: `${count} wallets were already restored last time.` })} The rest continue from here.`,
  cloudRestoreUnknownWallets: (count: number) =>
    plural(count, {
      one: '1 more wallet needs a newer version of this app.',
      other: `${count} more wallets need a newer version of this app.`,
    }),
  cloudRestoreUnreadableBody: (provider: string) =>
    `There's a backup in ${provider}, but it can't be read. If it's new, parts of it may still be on their way. Try again in a few minutes.`,
  cloudRestoreUnsupportedBody: (provider: string) =>
    `Restoring from ${provider} isn't available on this device.`,
} as const;
