import { unlessFolder } from './cloud_folder';
import { plural } from './plural';

/** The decoys and what is done with them. The setup's own texts are in duress_setup_messages.ts. */
export const DuressMessages = {
  duressMode: 'Duress mode',
  on: 'Duress mode is on',
  off: 'Duress mode is off',
  noDecoysHere: 'No decoy wallets are on this phone.',
  failed: 'Something went wrong. Nothing was changed. Try again.',
  cancel: 'Cancel',

  faceId: 'Face ID',
  fingerprintUnlock: 'fingerprint unlock',
  turnOffBiometrics: 'Turn off',

  setUp: 'Set up duress mode',
  turnOn: 'Turn on duress mode',

  decoyWallets: 'Decoy wallets',
  decoyOf: (coin: string) => `${coin} · Decoy`,
  startsEmpty: (coin: string) => `${coin} · starts empty`,
  creating: 'Creating decoy wallets…',
  creatingBody: "Your wallet closes while this runs and reopens when it's done. Keep the app open.",

  addDecoy: 'Add decoy wallet',
  addDecoyBody: 'It starts empty and only opens with your duress PIN.',

  receiveAddress: 'Receive address',
  copyAddress: 'Copy',
  addressCopied: 'Address copied',
  fundFromExchange:
    'Fund this from an exchange, not from your real wallet. The payment is public on this network.',
  fundFromRealWallet:
    "Payments on this network don't reveal the sender, so you can fund it from your real wallet.",
  addressUnknown: 'Open this decoy once with your duress PIN to see its address here.',
  showPhrase: 'Show recovery phrase',
  removeDecoy: 'Remove this decoy',

  removeTitle: 'Remove this decoy?',
  removeBody:
    'The wallet is deleted from this phone, with any funds in it. Save its recovery phrase first if it holds funds.',
  removeBodyWithBackup:
    'The wallet is deleted from this phone and from your backup, with any funds in it. Save its recovery phrase first if it holds funds.',
  remove: 'Remove',

  backup: 'Backup',
  backUpDecoys: 'Back up decoy wallets',
  backupPending: 'Waiting to back up.',
  restore: 'Restore',
  leaveBackupTitle: 'Remove decoy wallets from your backup?',
  leaveBackupBody: 'Their backup copies are deleted. The wallets stay on this phone.',
  leaveBackup: 'Remove from backup',

  duressPin: 'Duress PIN',
  changePin: 'Change duress PIN',

  turnOff: 'Turn off duress mode',
  turnOffTitle: 'Turn off duress mode?',
  turnOffConfirm: 'Turn off',
  deleteDecoys: 'Delete decoy wallets',
  deleteDecoysTitle: 'Delete decoy wallets?',
  deleteDecoysConfirm: 'Delete decoys',

  howTo: 'How to use it',
  howToSubtitle: 'Practise, funding, getting back',
  howForced: 'If someone forces you',
  howForcedBody: 'Enter your duress PIN. The app looks normal and shows only the decoys.',
  howBack: 'Getting back',
  howBackBody: 'Close the app and open it again (or leave it for 2 minutes), then enter your real PIN.',
  howPractise: 'Practise twice a year',
  howPractiseBody: 'Make sure you can still enter both PINs without thinking.',
  cloudBackupTip: 'Cloud Backup restores real wallets',

  duressBackupIncluded: unlessFolder(
    (provider) => `Included in your ${provider} backup.`,
    'Included in your cloud backup.',
  ),
  duressBackupNotOnPhone: (count: number) =>
    plural(count, {
      one: '1 decoy wallet is in your backup but not on this phone.',
      other: `${count} decoy wallets are in your backup but not on this phone.`,
    }),
  duressUnhidden: (names: readonly string[]) =>
    plural(names.length, {
      one: `${names[0]} has no decoy, but still appears in the lock screen's wallet list. Add one here.`,
      other: `${names.join(', ')} have no decoys, but still appear in the lock screen's wallet list. Add them here.`,
    }),
  duressLeftOver: (names: readonly string[]) =>
    plural(names.length, {
      one: `${names[0]} opens with your duress PIN, but isn't in the lock screen's wallet list. Remove it here.`,
      other: `${names.join(', ')} open with your duress PIN, but aren't in the lock screen's wallet list. Remove them here.`,
    }),
  duressRecovering: (names: readonly string[]) =>
    plural(names.length, {
      one: `${names[0]} hasn't recovered its history yet, which gives it away. Open it with your duress PIN and wait until that is done.`,
      other: `${names.join(', ')} haven't recovered their history yet, which gives them away. Open each with your duress PIN and wait until that is done.`,
    }),
  duressDecoysCta: (count: number) =>
    plural(count, { one: 'Create 1 decoy wallet', other: `Create ${count} decoy wallets` }),
  duressDeleteDecoysBody: (count: number) =>
    `${plural(count, { one: 'Your 1 decoy wallet is deleted', other: `Your ${count} decoy wallets are deleted` })} from this phone, with any funds in them. Save their recovery phrases first if they hold funds.`,
  duressDeleteDecoysBodyWithBackup: (count: number) =>
    `${plural(count, { one: 'Your 1 decoy wallet is deleted', other: `Your ${count} decoy wallets are deleted` })} from this phone and from your backup, with any funds in them. Save their recovery phrases first if they hold funds.`,
  duressDoneBody: (count: number) =>
    `${plural(count, { one: 'Your duress PIN opens 1 decoy wallet.', other: `Your duress PIN opens ${count} decoy wallets.` })} Your real wallets stay hidden.`,
  duressFaceBanner: (biometric: string) => `${biometric} is on. It may open your real wallets.`,
  duressFaceBody: (biometric: string) =>
    `${biometric} opens the wallets you used last. If someone makes you unlock with it, they could see your real wallets.`,
  duressFaceKeep: (biometric: string) => `Keep ${biometric}`,
  duressFaceTitle: (biometric: string) => `Turn off ${biometric}?`,
  duressFaceTurnOff: (biometric: string) => `Turn off ${biometric}`,
  duressHowFaceBody: (biometric: string) =>
    `${biometric} opens the wallets you used last. After a duress unlock, it keeps opening the decoys until you enter your real PIN.`,
  duressStatusOffBody: (count: number) =>
    plural(count, {
      one: 'Your 1 decoy wallet is kept. Turn duress mode on to use it again.',
      other: `Your ${count} decoy wallets are kept. Turn duress mode on to use them again.`,
    }),
  duressTipCloudBackupBody: (provider: string) =>
    `Someone with your unlocked phone could reinstall the app and restore them from ${provider}. Turn it off to prevent this.`,
  duressTurnOffBody: (count: number) =>
    `Your duress PIN stops working. ${plural(count, { one: 'Your 1 decoy wallet and its funds stay', other: `Your ${count} decoy wallets and their funds stay` })} on this phone, and you can turn duress mode on again later.`,
} as const;
