export const ViewMessages = {
  loading: 'Loading',
  retry: 'Retry',

  noWalletTitle: 'No wallet selected',
  noWalletBody: 'Create or restore a wallet, or choose another wallet to continue.',
  noWalletAction: 'Go to Network',

  walletSyncingTitle: 'Syncing your wallet',
} as const;
