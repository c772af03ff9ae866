import { plural } from './plural';

export const CloudRestoreMessages = {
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
  cloudRestoreDoneStoppedBody: (count: number) =>
    `${plural(count, { zero: 'Nothing was restored yet.', one: '1 wallet is on this phone.', other: `${count} wallets are on this phone.` })} Come back to continue the rest.`,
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
  cloudRestoreNothingFoundBody: (provider: string) =>
    `There's no wallet backup in this ${provider} account. If you backed up from another phone, make sure this one is signed in to the same account.`,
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
  cloudRestoreUnsupportedBody: (provider: string) =>
    `Restoring from ${provider} isn't available on this device.`,
} as const;
