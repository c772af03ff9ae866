import { plural } from './plural';

export const BrowserMessages = {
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
