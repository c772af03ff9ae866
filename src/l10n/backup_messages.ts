/*
 * Supplies the wording for making, saving and opening backups. Most entries are plain strings,
 * while those that depend on a provider, a date or a count are functions the caller runs to get
 * the finished text. Error texts sit in two nested groups, one for creating a file and one for
 * opening it.
 */
import { unlessFolder } from './cloud_folder';
import { plural } from './plural';

/**
 * The call to unlessFolder runs once, while this object is built on import, and its result is
 * stored as backupCloudTitle. The limits 8 and 256 and the ending “.twbackup” are plain text here,
 * so a change to such a rule elsewhere needs a matching edit.
 */
export const BackupMessages = {
  manager: 'Backup Manager',
  automatic: 'Automatic and always up to date.',
  cloudOff: 'Turn on automatic backups',
  paused: 'Backup is paused',
  notBackedUp: 'Not backed up yet',
  on: 'On',
  off: 'Off',
  restore: 'Restore Backup',
  restoreBody: 'Bring back your wallets and app data.',
  create: 'Create Backup',
  createBody: 'Save a copy of your wallets and app data.',

  save: 'Save Backup',
  toFiles: 'to Files',
  toFilesBody: 'A password-protected file for any phone.',
  fromCloudBody: 'Your automatic backup.',
  fromFiles: 'from Files',
  fromFilesBody: 'A backup file you saved.',

  confirmTitle: 'Confirm it is you',
  confirmBody: 'Enter your PIN to continue.',
  verifying: 'Verifying…',

  setPassword: 'Set Password',
  enterPassword: 'Enter Password',
  password: 'Password',
  confirmPassword: 'Confirm password',
  showPassword: 'Show password',
  hidePassword: 'Hide password',
  passwordNote: "This password can't be reset, so keep it safe.",
  saveFile: 'Save',
  creating: 'Creating backup…',
  errors: {
    wrongPin: 'Incorrect PIN',
    passwordTooShort: 'Use at least 8 characters.',
    passwordTooLong: 'Use at most 256 characters.',
    passwordMismatch: "Passwords don't match.",
    nothingToBackUp: "There's nothing to back up yet.",
    saveFailed: "Couldn't save the file. Try again.",
    failed: "Couldn't save the file. Try again.",
  },

  cancel: 'Cancel',
  backUpOthers: 'Back up the others',
  done: 'Done',
  saved: 'Backup Saved',

  readyToSave: 'Your backup is ready',
  chooseWhere: 'Choose where to keep the file.',
  saveAs: 'Choose place',
  readyToOpen: 'Choose your backup file',
  fileNameEnd: 'Its name ends in “.twbackup”.',
  chooseFile: 'Choose file',

  continue: 'Continue',
  ok: 'OK',
  openErrors: {
    wrongPassword: 'Wrong password.',
    notABackup: "That isn't a Rivevir Ovuvor backup.",
    damaged: 'This backup file is damaged.',
    needsNewerApp: 'This backup needs a newer version of the app.',
    failed: "Couldn't open the file. Try again.",
  },

  backupCloudTitle: unlessFolder((provider) => `${provider} Backup`, 'Cloud Backup'),
  // Starts in lower case like fromFiles, so it reads as the continuation of a title.
  backupFromProvider: (provider: string) => `from ${provider}`,
  // Inserts the date as given, so the caller formats it first: '3 May' gives 'Created 3 May'.
  backupOpenCreated: (date: string) => `Created ${date}`,
  backupToProvider: (provider: string) => `to ${provider}`,
  // The count only goes to plural to select a form; neither sentence prints the number.
  backupUnreadableTitle: (count: number) =>
    plural(count, {
      one: "This wallet can't be backed up right now",
      other: "These wallets can't be backed up right now",
    }),
} as const;
