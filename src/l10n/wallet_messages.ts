/** What is said of wallets that are opened, added or deleted. */
export const WalletMessages = {
  opening: 'Opening wallet…',

  engineLent: 'Cloud backup is checking your wallets. Your funds are safe. Please try again in a moment.',
  stillOpening: 'A wallet is still opening. Your funds are safe. Please try again in a moment.',
  stillStopping:
    'The wallet switch is still stopping the previous scan. Your funds are safe. Please try again in a moment.',
  stillScanning: 'The previous wallet is still finishing its scan. Please try again in a moment.',
  stillRecovering: 'A wallet is still recovering its history.',
  appLocked: 'The app locked before the wallet opened. Unlock it to continue.',
  beingDeleted: 'This wallet is being deleted.',

  notAdded: {
    create: "Couldn't create your wallet. Please try again.",
    restore: "Couldn't restore your wallet. Please try again.",
  },
  notOpened: "Couldn't open that wallet. Please try again.",
  notUnlocked: "Couldn't open your wallet. Please try again.",
  notDeleted: "Couldn't delete that wallet. Please try again.",
  notSaved: 'No saved wallet found.',
  noneForNetwork: 'No saved wallet for this network.',

  filesMissing:
    "This wallet's files are missing from this device. Its funds are safe on the blockchain. Close the app, put its whole folder back, then start it again. Or restore the wallet from its recovery phrase.",
  filesDamaged:
    "This wallet's files on this device are damaged and could not be repaired. Your funds are safe on the blockchain: restore the wallet from its recovery phrase via Manage wallets.",
  passwordRefused:
    "This wallet's file doesn't open with the password that this device keeps for it. Your funds are safe on the blockchain: restore the wallet from its recovery phrase via Manage wallets.",
  phraseInvalid: 'This is not a valid recovery phrase. Check the spelling and the order of its words.',
  diskFull: 'The disk is full. Free some space, then try again.',

  serverDidNotAnswer:
    "The Bitcoin server didn't answer in time, so the wallet wasn't restored. Check your connection and try again.",
} as const;
