export const WalletListMessages = {
  title: 'Wallets',
  singleSeedWallets: 'Single Seed Wallets',
  recovering: 'Recovering',
  restoreWallet: 'Restore Wallet',
  createWallet: 'Create New Wallet',

  emptyBody: 'Create a new wallet, or restore one from its recovery phrase.',

  stillOpening: 'Still opening a wallet…',

  delete: (wallet: string) => `Delete ${wallet}`,
  xSwapNoWalletsForCoin: (coin: string) => `No ${coin} wallets yet`,
} as const;
