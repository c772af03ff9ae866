/** For links and codes with which web apps elsewhere ask to connect. */
export const WalletConnectMessages = {
  connecting: 'Connecting to dApp…',
  outdatedLink: 'This dApp uses an old version of WalletConnect that no longer works.',
  incompleteLink: 'This WalletConnect link is incomplete. Connect again from the dApp.',
  failures: {
    unavailable: "WalletConnect isn't available in this version.",
    expired: 'This code has expired. Get a new one from the dApp.',
    alreadyUsed: 'This code was already used. Get a new one from the dApp.',
    offline: 'No internet connection. Connect and try again.',
    noAnswer: "The dApp didn't answer. Get a new code and try again.",
    failed: "Couldn't connect to the dApp. Try again.",
  },
} as const;
