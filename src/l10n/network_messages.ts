export const NetworkMessages = {
  welcomeTitle: 'Welcome to Rivevir Ovuvor',
  welcomeBody: 'Choose a network for your first wallet. You can add the others any time.',
  restoreBackup: 'Restore Backup',
  continueRestore: 'Continue restore',
  cloudRestoreResumeBanner: (provider: string) => `A restore from ${provider} was interrupted.`,
  keysOnDevice: 'Keys stored on your device only',

  wallets: 'Wallets',
  continue: 'Continue',
  soon: 'SOON',
  manageWallets: 'Add or manage wallets',
} as const;
