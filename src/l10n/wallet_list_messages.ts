export const WalletListMessages = {
  stillOpening: 'Still opening a wallet…',
} as const;
