export const SecurityMessages = {
  security: 'Security',
  biometricUnlock: 'Biometric unlock',
  changePin: 'Change PIN',
  needsPin: 'These settings need your PIN. Open one of your wallets with your PIN, then try again.',

  pinSteps: {
    current: { title: 'Current PIN', subtitle: 'Enter your current PIN to continue.' },
    new: { title: 'New PIN', subtitle: 'Choose a new 6-digit PIN.' },
    confirmation: { title: 'Confirm PIN', subtitle: 'Re-enter your new PIN to confirm.' },
  },
  pinChanged: 'PIN changed successfully',
  currentPinIncorrect: 'Current PIN is incorrect',
  pinTaken: 'Choose a different PIN.',
  pinChangeRunning: 'A PIN change is already in progress. Please try again.',
  pinNotChanged: 'Unable to change your PIN. Please try again.',
} as const;
