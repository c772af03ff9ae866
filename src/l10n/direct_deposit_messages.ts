export const DirectDepositMessages = {
  ddCoinAddressLabel: (coin: string) => `${coin} address`,
} as const;
