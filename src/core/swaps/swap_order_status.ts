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
/** Nobody has paid by then. Whoever pays all the same gets the coins back, or what they were for. */
const unpaid: readonly SwapOrderStatus[] = ['waiting', 'expired', 'cancelled'];

export const SwapOrderStatus = {
  /** A word that nobody knows counts as "waiting". */
  fromWire(text: string): SwapOrderStatus {
    const word = text.trim().toLowerCase();
    return swapOrderStatuses.find((status) => status === word && status !== 'cancelled') ?? 'waiting';
  },

  /**
   * What a service says next. Coins that it has seen are never asked for again: whoever reads "waiting" once more, which
   * also stands for words that nobody knows, would send them a second time. What was given up stays so until there are some.
   */
  after: (before: SwapOrderStatus, said: SwapOrderStatus): SwapOrderStatus =>
    said === 'waiting' || (SwapOrderStatus.isGivenUp(before) && [...unpaid, 'failed'].includes(said))
      ? before
      : said,

  /** The service has seen no coins. */
  isUnpaid: (status: SwapOrderStatus): boolean => unpaid.includes(status),

  /** Nor is anybody to send some any more. */
  isGivenUp: (status: SwapOrderStatus): boolean => status !== 'waiting' && unpaid.includes(status),

  /** Coins have come for an order that was given up. */
  bringsCoins: (before: SwapOrderStatus, said: SwapOrderStatus): boolean =>
    SwapOrderStatus.isGivenUp(before) && SwapOrderStatus.after(before, said) !== before,

  /** Nothing follows any more. */
  isTerminal: (status: SwapOrderStatus): boolean => terminal.includes(status),

  isOk: (status: SwapOrderStatus): boolean => status === 'success' || !SwapOrderStatus.isTerminal(status),
} as const;
