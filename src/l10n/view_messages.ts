export const ViewMessages = {
  loading: 'Loading',
  retry: 'Retry',

  screenRecorded: 'Stop screen recording or sharing to view recovery material.',

  noWalletTitle: 'No wallet selected',
  noWalletBody: 'Create or restore a wallet, or choose another wallet to continue.',
  noWalletAction: 'Go to Network',

  walletSyncingTitle: 'Syncing your wallet',

  walletSyncingConnected: (network: string) => `Connected to the ${network} network`,
} as const;
