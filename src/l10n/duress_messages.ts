import { plural } from './plural';

export const DuressMessages = {
  duressBackupIncluded: (provider: string) => `Included in your ${provider} backup.`,
  duressBackupNotOnPhone: (count: number) =>
    plural(count, {
      one: '1 decoy wallet is in your backup but not on this phone.',
      other: `${count} decoy wallets are in your backup but not on this phone.`,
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
