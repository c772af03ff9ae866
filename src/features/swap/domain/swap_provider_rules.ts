/** Pays out without a memo, and knows only Zcash's oldest kind of address. */
const moonPay = 'moonpay';

/** What single providers can't do, by their ids. */
export const SwapProviderRules = {
  acceptsPayoutMemo: (provider: string): boolean => provider !== moonPay,

  /** For payouts and refunds. */
  requiresTransparentZcash: (provider: string): boolean => provider === moonPay,

  isTransparentZcashAddress: (text: string): boolean => /^t[13][1-9A-HJ-NP-Za-km-z]{33}$/.test(text.trim()),
} as const;
