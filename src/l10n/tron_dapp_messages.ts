/** What Tron's web apps ask, beside what those of other chains ask too. */
export const TronDappMessages = {
  network: 'TRON',
  expiresIn: 'Expires in',
  signedBefore: {
    open: 'You have already signed the same, and it may still arrive. Approve this only if you want it twice.',
    landed: 'You have already signed the same, and it has arrived. Approve this only if you want it twice.',
  },
  expired: 'This transaction expired before it was approved. Reject it, then try again on the site.',
} as const;
