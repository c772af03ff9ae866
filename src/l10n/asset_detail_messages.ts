/**
 * Holds fixed English labels; `as const` keeps priceRanges a readonly tuple in this order.
 */
export const AssetDetailMessages = {
  buy: 'Buy',
  recent: 'Recent',
  noActivity: 'No activity yet',
  priceRanges: ['1H', '1D', '1W', '1M', '1Y', 'ALL'],
} as const;
