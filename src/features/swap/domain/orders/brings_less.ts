import { swapAmountRounding } from '../amounts/is_agreed_swap_amount';

/** What the user has confirmed. */
export interface ReviewedSwap {
  /** To deposit. */
  readonly amount: bigint;
  /** To arrive. Null: nobody has said how much. */
  readonly amountTo: bigint | null;
  readonly isFloating: boolean;
}

/** What a floating rate may take between the review and the order, in percent. */
const floatingLoss = 2n;

/** Whether an order brings less than its review has promised. `decimals` are those of what arrives. */
export function bringsLess(
  { amountTo: offered }: { readonly amountTo: bigint | null },
  { amountTo: asked, isFloating }: ReviewedSwap,
  decimals: number,
): boolean {
  if (offered === null || asked === null) {
    return false;
  }
  const least = isFloating
    ? (asked * (100n - floatingLoss)) / 100n
    : asked - (asked % swapAmountRounding(decimals));
  return offered < least;
}
