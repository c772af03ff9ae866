/**
 * How an order goes wrong:
 * - "expires": nobody's deposit comes in time. What comes later is sent back.
 * - "refunds": the deposit is sent back
 * - "paysShort": a tenth of the payout is missing
 * - "sticks": it stays at "exchanging" for good
 * - "asksMore": a new order asks for a twentieth more than was quoted
 * - "paysNothing": it says that it has paid, and hasn't
 */
export type SwapFate = 'expires' | 'refunds' | 'paysShort' | 'sticks' | 'asksMore' | 'paysNothing';

/**
 * What answers about orders say that isn't so:
 * - "another": the data of another order
 * - "back": every second time its status is that of the beginning
 * - "numbers": amounts that no order can have
 * - "texts": texts of 100,000 characters
 */
export type SwapLie = 'another' | 'back' | 'numbers' | 'texts';
