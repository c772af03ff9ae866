/** What each wallet showed last. Each is followed by the wallet's id. */
export const snapshotKeys = {
  balances: 'wallet_snapshot_balances_',
  transfers: 'wallet_snapshot_transfers_',
  syncedAt: 'wallet_snapshot_synced_at_',
  pendingClock: 'wallet_snapshot_pending_clock_',
  prices: 'wallet_snapshot_prices_',
  offers: 'wallet_snapshot_offers_',
} as const;
