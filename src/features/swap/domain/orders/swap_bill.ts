import type { SwapSides } from '../swap_sides';

/**
 * What a deposit is for, whichever service takes it. Without its payee: who asks for the same swap again can name a fresh
 * address.
 */
export function swapBill({ from, to }: SwapSides, amount: bigint): string {
  return `swap ${from.key} ${to.key} ${amount}`;
}
