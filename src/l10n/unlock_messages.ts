export const UnlockMessages = {
  deletingWallet: 'Deleting wallet…',
} as const;
