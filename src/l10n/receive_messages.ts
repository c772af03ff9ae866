export const ReceiveMessages = {
  title: 'Receive',
  errorTitle: "Couldn't load your address",

  enlargeQr: 'QR code, tap to enlarge',
  tapToEnlarge: 'Tap to enlarge',
  receiveRequestScanCaption: (amount: string, ticker: string) => `Scan to pay ${amount} ${ticker}`,

  unified: 'Unified',
  unifiedCaption: 'Private. Works with any up-to-date wallet.',
  transparent: 'Transparent',
  transparentCaption: 'Public, like Bitcoin. Shield the funds when they arrive.',
  sapling: 'Sapling',
  saplingCaption: 'Private. For older wallets only.',

  yourAddress: 'Your address',
  shareable: 'Shareable',
  receiveNetworkChip: (network: string) => `${network} network`,

  addAmount: 'Add amount',
  optional: 'Optional',
  amount: 'Amount',
  amountHint: '0.00',
  clear: 'Clear',
  usd: 'USD',
  memo: 'Memo for the payer',
  memoHint: 'e.g. Invoice 42 (optional)',
  memoPrivacy: 'Encrypted on chain — only you and the payer can read it.',
  memoFull: "That's as long as a memo can be.",
  paymentLink: 'Payment link',

  newAddress: 'New address',
  receiveAccountInactiveNote: (ticker: string) =>
    `Its first ${ticker} deposit activates it on the network. The sender pays a one-time activation fee.`,
  receiveSolanaFirstDepositNote: (amount: string) =>
    `Its first deposit must cover Solana's minimum balance. Ask for at least ${amount}.`,

  practiceCoins: 'Practice coins',
  practiceCoinsNote: (ticker: string) =>
    `This wallet only sees practice coins. Don't send real ${ticker} here: it wouldn't show up.`,

  copy: 'Copy',
  copyLink: 'Copy link',
  copied: 'Copied',
  addressCopied: 'Address copied',
  linkCopied: 'Payment link copied',
  share: 'Share',
  shareSubject: 'My Rivevir Ovuvor address',
} as const;
