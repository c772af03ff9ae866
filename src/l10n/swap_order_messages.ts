/** What people read from the yes until their coins are there, and later in the history. */
export const SwapOrderMessages = {
  // Wants the network's name rather than the ticker: a coin that exists on several networks would
  // otherwise leave the user guessing which one to use, and a wrong choice loses the deposit.
  xSwapDepositNetworkOnly: (network: string) =>
    `Send only over ${network}. Coins sent on another network are lost.`,
  // Leaves the network out, so it needs `xSwapDepositNetworkOnly` or a network label nearby to be
  // complete.
  xSwapDepositSendAmount: (amount: string) => `Send ${amount}`,
  // Names amount and network in one line, such as "Send 25 USDC on Solana". The unit has to be in
  // `amount`.
  xSwapDepositSendTo: (amount: string, network: string) => `Send ${amount} on ${network}`,
  // The network is the one the deposit was made on. In `xSwapStageSendingBody` it is the one of
  // the payout, and for a swap across chains the two differ.
  xSwapStageConfirmingBody: (network: string) =>
    `Your deposit arrived. Waiting for it to confirm on ${network}.`,
  // Fits the third entry of `stages`, 'Exchange'. The coin sent comes first and the coin bought
  // second; the wrong order would tell the user that the swap runs the other way.
  xSwapStageExchangingBody: (from: string, to: string) => `Converting your ${from} into ${to}.`,
  // Both arguments belong to the receiving side: the coin bought and the network it is paid out
  // on.
  xSwapStageSendingBody: (ticker: string, network: string) => `Sending your ${ticker} out over ${network}.`,
  provider: 'Provider',
  memo: 'Memo',
  historyTitle: 'Swap history',

  // On the way
  creating: 'Creating your swap…',
  sendingDeposit: 'Sending your deposit…',
  takesMinute: 'This can take a minute.',
  stages: ['Deposit', 'Confirm', 'Exchange', 'Send'],
  // `stage` is printed as given and counts from 1, whereas an index into `stages` counts from 0.
  // 'Exchange' has index 2, so it is shown with stageOf(3, 4), "Step 3 of 4". Taking `of` from the
  // length of `stages` keeps the total right if a stage is added or removed.
  stageOf: (stage: number, of: number) => `Step ${stage} of ${of}`,
  watching: 'Watching the network for your swap…',
  outcomeUnknown:
    "The network didn't answer when your deposit was sent, so it may or may not have left your wallet. Don't send it again: this screen updates as soon as the swap provider sees it.",
  mayLeave:
    'You can safely leave this screen. Your swap keeps processing and the coins arrive automatically at the address you chose. Come back anytime to check progress.',
  begunElsewhere:
    "This device doesn't remember starting this swap, and the provider doesn't confirm that it pays out to this wallet. Send nothing for it from here. You can cancel it and start a new one.",
  exactAmount: 'Exact amount',
  network: 'Network',
  networkLabel: 'Network:',
  depositAddress: 'Deposit address',
  memoNeeded: 'Send this memo along. Without it your coins are lost.',
  showDetails: 'Show deposit details',
  hideDetails: 'Hide deposit details',
  depositSent: 'The wallet has sent your funds to the swap provider.',
  depositBeingSent: 'The wallet is sending your funds to the swap provider.',
  depositUnchecked: 'Checking whether your deposit reached the swap provider.',
  depositTransaction: 'Deposit transaction',
  payoutTransaction: 'Payout transaction',
  youSend: 'You send',
  youReceive: 'You receive',
  status: 'Status',
  orderId: 'Order ID',
  cancel: 'Cancel',
  newSwap: 'New swap',
  refresh: 'Refresh',
  checkAgain: 'Check again',
  done: 'Done',

  // The end
  complete: 'Swap complete',
  failed: 'Swap failed',
  youReceived: 'You received',
  viewOnExplorer: 'View on explorer',
  swappedOnChain: 'Swapped on-chain via TindralDollar',
  transaction: 'Transaction',
  // Points to "the deposit transaction below", so the screen has to show that transaction under
  // this text, or the user has nothing to quote. `service` is the name of whoever gives support
  // for the bridge. The deposit did arrive in this case, which sets it apart from `failedOnChain`,
  // where the coins never left the wallet, and from `providerFailed`, which asks for the order ID
  // instead.
  payoutFailed: (service: string) =>
    `Your funds reached the bridge but the payout failed. Contact ${service} support and quote the deposit transaction below.`,
  refunded: 'The provider sends the deposit back to where it came from.',
  refundedTo: 'The provider sends the deposit back to your refund address.',
  expired:
    'No deposit arrived in time. If one was sent all the same, contact the provider and quote the order ID below.',
  providerFailed: 'Contact the provider and quote the order ID below: it knows where the deposit is.',

  // A deposit that was not sent
  notSent: 'Deposit not sent',
  amountChanged:
    'Your swap order was created, but nothing has left your wallet. The provider asks for a different amount than the one you reviewed.',
  payoutChanged:
    'Your swap order was created, but nothing has left your wallet. The provider pays out less than you reviewed.',
  neverLeft: 'Your swap order was created, but the deposit never left your wallet — no funds have moved.',
  depositFailed: 'Deposit failed',
  failedOnChain:
    'Your deposit failed on the network, so your coins are still in your wallet. Only the network fee was spent.',
  noFundsMoved:
    'Your swap order was created, but the deposit never left your wallet — no funds have moved. Fix the problem below, then try again, or cancel this swap.',
  changedAmountExplained:
    'Sending this amount funds the same order, and what you receive may differ from what you reviewed. Cancelling leaves the order unfunded at the provider, where it expires on its own.',
  retryExplained:
    'Trying again reuses the same order, so the terms you confirmed still apply. Cancelling leaves it unfunded at the provider, where it expires on its own.',
  tryAgain: 'Try again',

  // The history
  noSwaps: 'No swaps yet',
  noSwapsNote: "Every swap you make is recorded here, with the provider's order details.",
  deletedWallet: 'Deleted wallet',
  absentWallet: 'Not on this phone',
  wallet: 'Wallet',
  sent: 'Sent',
  received: 'Received',
  started: 'Started',
  updated: 'Updated',

  // Orders
  depositWasSent: "Your swap's deposit was sent.",
  swapDone: 'Your swap is complete.',

  // By the state of the order
  statuses: {
    waiting: 'Waiting for deposit',
    confirming: 'Confirming',
    exchanging: 'Exchanging',
    sending: 'Sending',
    success: 'Complete',
    refunded: 'Refunded',
    expired: 'Expired',
    failed: 'Failed',
    cancelled: 'Cancelled',
    privatePay: 'Private Pay',
  },
} as const;
