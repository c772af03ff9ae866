export const UnlockMessages = {
  welcomeBack: 'Welcome back',
  unlocking: 'Unlocking…',
  chooseWallet: 'Choose a wallet',

  deletingWallet: 'Deleting wallet…',

  biometricUnlock: 'Biometric unlock',
  deleteDigit: 'Delete',
  digitsEntered: [
    '1 of 6 digits entered',
    '2 of 6 digits entered',
    '3 of 6 digits entered',
    '4 of 6 digits entered',
    '5 of 6 digits entered',
    '6 of 6 digits entered',
  ],

  enterPin: 'Enter your PIN',
  pinRequired: 'This screen needs the PIN you unlock the app with.',
  pinBeforeAddingWallet: 'Adding a wallet needs the PIN you unlock the app with.',
  verifying: 'Verifying…',
  incorrectPin: 'Incorrect PIN',

  biometricOptInTitle: 'Enable biometric unlock?',
  biometricOptInBody: 'Use Face ID or fingerprint to unlock your wallet quickly and securely.',
  enableBiometrics: 'Enable biometrics',
  skipForNow: 'Skip for now',
  noBiometrics: 'This device has no fingerprint or face unlock set up. Your PIN opens the app.',

  pinTryAgainIn: (seconds: number) => `Try again in ${seconds}s`,
} as const;
