export const ReceiveMessages = {
  receiveAccountInactiveNote: (ticker: string) =>
    `Its first ${ticker} deposit activates it on the network. The sender pays a one-time activation fee.`,
  receiveNetworkChip: (network: string) => `${network} network`,
  receiveRequestScanCaption: (amount: string, ticker: string) => `Scan to pay ${amount} ${ticker}`,
  receiveSolanaFirstDepositNote: (amount: string) =>
    `Its first deposit must cover Solana's minimum balance. Ask for at least ${amount}.`,
} as const;
