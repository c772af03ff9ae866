/** What Tron's web apps ask, beside what those of other chains ask too. */
export const TronDappMessages = {
  network: 'TRON',
  expiresIn: 'Expires in',
  expired: 'This transaction expired before it was approved. Reject it, then try again on the site.',
} as const;
