export const ViewMessages = {
  loading: 'Loading',
  retry: 'Retry',

  screenRecorded: 'Stop screen recording or sharing to view recovery material.',

  noWalletTitle: 'No wallet selected',
  noWalletBody: 'Create or restore a wallet, or choose another wallet to continue.',
  noWalletAction: 'Go to Network',

  comingLaterTitle: 'Coming later',
  comingLaterBody: 'This part of the app comes in a later version.',

  walletSyncingTitle: 'Syncing your wallet',

  walletSyncingConnected: (network: string) => `Connected to the ${network} network`,
} as const;
