export const ViewMessages = {
  loading: 'Loading',
  retry: 'Retry',

  protectionFailed: 'Something went wrong. Please try again.',
  screenRecorded: 'Stop screen recording or sharing to view recovery material.',

  noWalletTitle: 'No wallet selected',
  noWalletBody: 'Create or restore a wallet, or choose another wallet to continue.',
  noWalletAction: 'Go to Network',

  walletSyncingTitle: 'Syncing your wallet',
} as const;
