import { plural } from './plural';

const stopped = {
  title: 'This page has stopped',
  message: 'Load it again to go on. What you typed into it may be lost.',
};

export const BrowserMessages = {
  title: 'Browser',
  dAppsOf: (chain: string) => `${chain} dApps`,
  addDApp: 'Add dApp',
  editDApp: 'Edit dApp',
  addressHint: 'Enter a dApp address',
  notAnAddress: "That doesn't look like a web address.",
  emptyTitle: 'No dApps yet',
  emptyBody: (chain: string) =>
    `Add a dApp address and it will appear here, ready to connect to your ${chain} wallet.`,
  name: 'Name',
  nameHint: 'Zano Explorer',
  address: 'Address',
  save: 'Save',
  edit: 'Edit',
  remove: 'Remove',
  cancel: 'Cancel',
  undo: 'Undo',
  removeTitle: 'Remove bookmark?',
  saved: 'Saved to dApps',

  leave: 'Leave the browser',
  notSecure: 'Not secure',
  tabs: 'Tabs',
  openTabs: 'Open tabs',
  back: 'Back',
  forward: 'Forward',
  reload: 'Reload',
  stop: 'Stop',
  saveToDApps: 'Save to dApps',
  removeFromDApps: 'Remove from dApps',
  more: 'More',
  newTab: 'New tab',
  share: 'Share',
  copyLink: 'Copy link',
  linkCopied: 'Link copied',
  openOutside: 'Open in system browser',
  closeTab: 'Close tab',
  closeTabOf: (title: string) => `Close ${title}`,
  linkNotOpened: "Couldn't open that link.",
  filesTooLarge: 'No more than 32 MB can be uploaded at once.',
  goToAddress: 'Go to address',
  go: 'Go',

  repeatTitle: 'Send it again?',
  repeatBody: (site: string) =>
    `To show this page again, what you sent to ${site} has to be sent once more. An order would then count twice.`,
  repeat: 'Send again',

  ok: 'OK',
  pageSays: (site: string) => `${site} says`,
  choose: 'Choose',
  tryAgain: 'Try again',
  failures: {
    certificate: (site: string) => ({
      title: "This site can't prove who it is",
      message: `Somebody could be posing as ${site}. The page stays closed, and nothing was sent.`,
    }),
    offline: () => ({
      title: 'No connection',
      message: "Check this device's connection, then try again.",
    }),
    notFound: (site: string) => ({
      title: 'Site not found',
      message: `There is no site at ${site}. Check the address for a typing mistake.`,
    }),
    unreachable: (site: string) => ({
      title: "This site doesn't answer",
      message: `${site} can't be reached right now. Please try again in a while.`,
    }),
    expired: () => ({
      title: 'This page has expired',
      message: 'It was the answer to something that you had sent. Nothing was sent again.',
    }),
    crashed: () => stopped,
    ended: () => stopped,
    noBrowser: () => ({
      title: 'No browser found',
      message: 'dApps need Chromium, Chrome or Edge on this device. Install one of them, then try again.',
    }),
  },

  xBrowserConnectBody: (site: string) => `${site} is asking to connect to your Zano wallet.`,
  xBrowserEthConnectBody: (site: string) => `${site} is asking to connect to your Ethereum wallet.`,
  xBrowserEthSignBody: (site: string) => `${site} is asking you to sign a message with your Ethereum key.`,
  xBrowserEthSignDomainMismatch: (domain: string, site: string) =>
    `This sign-in message is for ${domain}, not ${site}. It may be a phishing attempt.`,
  xBrowserEthSignInBody: (site: string) => `${site} is asking you to sign in with your Ethereum wallet.`,
  xBrowserEthSignTypedBody: (site: string) =>
    `${site} is asking you to sign structured data. Review every field before approving.`,
  xBrowserEthTxDataBytes: (count: number) => plural(count, { one: '1 byte', other: `${count} bytes` }),
  xBrowserEthTxRawUnits: (units: string) => `${units} units`,
  xBrowserEthTxUnlimitedWarning: (spender: string, token: string) =>
    `${spender} could move all of your ${token} at any time, now or later. Only approve if you trust this site.`,
  xBrowserEthWatchBody: (site: string) => `${site} suggests adding this token to your wallet.`,
  xBrowserRemoveConfirmBody: (name: string) => `${name} will be removed from your dApps.`,
  xBrowserRemoved: (name: string) => `${name} removed`,
  xBrowserResumeTabs: (count: number) =>
    plural(count, { one: 'Resume 1 open tab', other: `Resume ${count} open tabs` }),
  xBrowserSitesDisconnected: (site: string) => `${site} disconnected`,
  stillConnected: (site: string) =>
    `${site} is still connected, because the change couldn't be saved. Your disk may be full.`,
  xBrowserSolanaConnectBody: (site: string) => `${site} is asking to connect to your Solana wallet.`,
  xBrowserSolanaRefusedBody: (site: string) =>
    `${site} asked for something this wallet won't sign, so nothing was signed.`,
  xBrowserSolanaSignBody: (site: string) => `${site} is asking you to sign a message with your Solana key.`,
  xBrowserSolanaSignInBody: (site: string) => `${site} is asking you to sign in with your Solana wallet.`,
  xBrowserSolanaTxTitle: (count: number) =>
    plural(count, { one: 'Confirm transaction', other: `Confirm ${count} transactions` }),
  xBrowserSpendBody: (site: string) => `Requested by ${site}.`,
  xBrowserSpendSignBody: (site: string) => `${site} is asking you to sign a message with your wallet key.`,
  xBrowserSpendSignInBody: (site: string) => `${site} is asking you to sign in with your Zano wallet.`,
  xBrowserTronConnectBody: (site: string) => `${site} is asking to connect to your TRON wallet.`,
  xBrowserTronSignBody: (site: string) => `${site} is asking you to sign a message with your TRON key.`,
  xBrowserTronTxActivationNote: (amount: string) => `Includes ${amount} to activate the recipient's address.`,
  xBrowserTronTxExpiresSeconds: (seconds: number) =>
    plural(seconds, { one: '1 second', other: `${seconds} seconds` }),
  xBrowserTronTxTrc10Token: (tokenId: string) => `TRC-10 token ${tokenId}`,
} as const;
