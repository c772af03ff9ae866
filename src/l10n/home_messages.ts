export const HomeMessages = {
  address: 'Address',
  recoveryPhrase: 'Recovery phrase',

  openingWallet: 'Opening wallet…',
  notConnected: 'Not connected',
  connecting: 'Connecting…',
  syncing: (percent: number) => `Syncing… ${percent}%`,
  synced: 'Synced',
  syncFailed: 'Sync failed',
} as const;
