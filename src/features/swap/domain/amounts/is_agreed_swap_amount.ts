/** Services count with eight places at most. */
const placesOfServices = 8;

export interface AmountsToCompare {
  readonly asked: bigint;
  readonly decimals: number;
  readonly offered: bigint;
}

/** Whether the offered amount is the asked one, but for the places that a service leaves out. */
export function isAgreedSwapAmount({ asked, decimals, offered }: AmountsToCompare): boolean {
  const difference = offered > asked ? offered - asked : asked - offered;
  return offered > 0n && difference <= swapAmountRounding(decimals);
}

/** The smallest amount that services count. */
export function swapAmountRounding(decimals: number): bigint {
  return 10n ** BigInt(Math.max(0, decimals - placesOfServices));
}
