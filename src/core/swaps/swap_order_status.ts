/**
 * How far an order is. "cancelled" comes from the user and never from a service. Stored swaps have these words, and so have
 * backups: other versions of the app refuse one with a new word.
 */
export const swapOrderStatuses = [
  'waiting',
  'confirming',
  'exchanging',
  'sending',
  'success',
  'refunded',
  'expired',
  'failed',
  'cancelled',
] as const;

export type SwapOrderStatus = (typeof swapOrderStatuses)[number];

const terminal: readonly SwapOrderStatus[] = ['success', 'refunded', 'expired', 'failed', 'cancelled'];

export const SwapOrderStatus = {
  /** A word that nobody knows counts as "waiting". */
  fromWire(text: string): SwapOrderStatus {
    const word = text.trim().toLowerCase();
    return swapOrderStatuses.find((status) => status === word && status !== 'cancelled') ?? 'waiting';
  },

  /**
   * What a service says next. Coins that it has seen are never asked for again: whoever reads "waiting" once more, which
   * also stands for words that nobody knows, would send them a second time.
   */
  after: (before: SwapOrderStatus, said: SwapOrderStatus): SwapOrderStatus =>
    said === 'waiting' ? before : said,

  /** Nothing follows any more. */
  isTerminal: (status: SwapOrderStatus): boolean => terminal.includes(status),

  isOk: (status: SwapOrderStatus): boolean => status === 'success' || !SwapOrderStatus.isTerminal(status),
} as const;
