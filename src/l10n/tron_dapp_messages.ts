import { plural } from './plural';

/** What Tron's web apps ask, beside what those of other chains ask too. */
export const TronDappMessages = {
  network: 'TRON',
  expiresIn: 'Expires in',
  expiresMinutes: (minutes: number) => `${minutes} minutes`,
  expiresHours: (hours: number) => `${hours} hours`,
  signedBefore: {
    open: 'You have already signed the same, and it may still arrive. Approve this only if you want it twice.',
    landed: 'You have already signed the same, and it has arrived. Approve this only if you want it twice.',
  },
  expired: 'This transaction expired before it was approved. Reject it, then try again on the site.',

  xBrowserTronConnectBody: (site: string) => `${site} is asking to connect to your TRON wallet.`,
  xBrowserTronSignBody: (site: string) => `${site} is asking you to sign a message with your TRON key.`,
  xBrowserTronTxActivationNote: (amount: string) => `Includes ${amount} to activate the recipient's address.`,
  xBrowserTronTxExpiresSeconds: (seconds: number) =>
    plural(seconds, { one: '1 second', other: `${seconds} seconds` }),
  xBrowserTronTxTrc10Token: (tokenId: string) => `TRC-10 token ${tokenId}`,
} as const;
