/**
 * Holds the fixed text for setting a PIN and for creating or restoring a wallet. The entries take
 * no arguments, and `as const` makes them read-only literal types at compile time. The two phrase
 * hints name different lengths, 12 or 24 words against 24–26, so the caller has to pick the one
 * that fits the wallet. The creation date and birthday height are both described as optional, and
 * the help text tells users that the height wins, so code reading both fields must keep that
 * order.
 */
export const AddWalletMessages = {
  setPin: 'Set your PIN',
  setPinBody: "Choose a 6-digit PIN. You'll use it to unlock your wallet.",
  confirmPin: 'Confirm your PIN',
  confirmPinBody: 'Re-enter your PIN to confirm.',

  creating: 'Creating your wallet…',
  notCreated: "The wallet wasn't created",

  restoreTitle: 'Restore wallet',
  restoreBody: 'Enter your recovery phrase to restore an existing wallet on this device.',
  phrase: 'Recovery phrase',
  phraseHintBip39: 'Enter your 12 or 24 words separated by spaces',
  phraseHint: 'Enter your 24–26 words separated by spaces',
  passphrase: 'Seed passphrase (optional)',
  passphraseHelp: 'Only if you set one when creating this wallet.',
  showPassphrase: 'Show passphrase',
  hidePassphrase: 'Hide passphrase',
  creationDate: 'Wallet creation date (optional)',
  creationDateHelp: 'Speeds up recovery. Pick roughly when this wallet was first created.',
  birthdayHeight: 'Birthday height (optional)',
  birthdayHeightHelp:
    'If another wallet showed you a birthday or restore height, enter it here — it takes precedence over the date.',
  heightBeyondChain:
    "The blockchain hasn't reached this birthday height yet. Check the number, and this device's date.",
  wholeChainScan:
    'Without a creation date, the entire blockchain must be scanned. Recovery can take several hours.',
  zcashDerivation:
    "Restores use the standard key derivation. A seed whose account another app created with the newer ZIP 2005 key option isn't fully supported yet; its funds stay visible in that app.",
  restore: 'Restore wallet',
  restoring: 'Restoring your wallet…',
  restoreFailed: 'Wallet restore failed. Please check your recovery phrase and try again.',
} as const;
