import { isAgreedSwapAmount } from '../amounts/is_agreed_swap_amount';
import type { ProviderOrder } from './provider_order';

export interface OrderToPay {
  /** Of the asset that is deposited. */
  readonly decimals: number;
  /** Milliseconds since the epoch. */
  readonly now: number;
  readonly order: Pick<ProviderOrder, 'amount' | 'expiresAt'>;
  /** What the user has confirmed. */
  readonly reviewed: bigint;
}

/**
 * - `send`: this amount is to be deposited.
 * - `amountChanged`: the order asks for another amount than the user has seen.
 * - `tooLate`: the order's price ends before a deposit can arrive.
 */
export type OrderDepositCheck =
  { readonly kind: 'send' | 'amountChanged'; readonly amount: bigint } | { readonly kind: 'tooLate' };

/** How long a deposit takes at least. */
const shortestDepositMs = 120_000;

/** The last moment at which a deposit may leave, in milliseconds since the epoch. Undefined: the order has no end. */
export function latestDepositAt({ expiresAt }: Pick<ProviderOrder, 'expiresAt'>): number | undefined {
  return expiresAt === null ? undefined : Math.floor(expiresAt) - shortestDepositMs;
}

/** What the wallet may deposit for an order, right before it does. */
export function checkOrderDeposit({ decimals, now, order, reviewed }: OrderToPay): OrderDepositCheck {
  const { amount, expiresAt } = order;
  if (now > (latestDepositAt(order) ?? now)) {
    return { kind: 'tooLate' };
  }
  if (amount === null) {
    return { kind: 'send', amount: reviewed };
  }
  const isCheaper = expiresAt !== null && amount > 0n && amount <= reviewed;
  const isAgreed = isCheaper || isAgreedSwapAmount({ asked: reviewed, decimals, offered: amount });
  return { kind: isAgreed ? 'send' : 'amountChanged', amount };
}
