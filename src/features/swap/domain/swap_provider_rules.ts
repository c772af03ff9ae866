/** Pays out without a memo, and knows only Zcash's oldest kind of address. */
export const moonPayProviderId = 'moonpay';

/** What single providers can't do, by their ids. */
export const SwapProviderRules = {
  acceptsPayoutMemo: (provider: string): boolean => provider !== moonPayProviderId,

  /** For payouts and refunds. */
  requiresTransparentZcash: (provider: string): boolean => provider === moonPayProviderId,

  isTransparentZcashAddress: (text: string): boolean => /^t[13][1-9A-HJ-NP-Za-km-z]{33}$/.test(text.trim()),
} as const;
