/*
 * Gives tests a complete swap entry, so that they name just the fields they care about: `changes`
 * is spread last and wins over the values here.
 */
import { SwapHistoryEntry } from '../swap_history_entry';

/** Bitcoins for ZANO, still open. */
export function sampleSwap(changes: Partial<SwapHistoryEntry> = {}): SwapHistoryEntry {
  return new SwapHistoryEntry({
    id: 'cross:1',
    walletId: 'bitcoin_1',
    route: 'cross',
    providerId: 'swift',
    fromKey: 'BTC:BTC',
    toKey: 'ZANO:ZANO',
    orderId: '1',
    status: 'waiting',
    createdAt: 1,
    updatedAt: 2,
    amountFrom: 100_000n,
    amountTo: 5_000_000_000_000n,
    depositAddress: 'bc1qdeposit',
    depositExtraId: '',
    ...changes,
  });
}
