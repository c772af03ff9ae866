import { AmountFormatter, type Unit } from './amount_formatter';

/** What stands in a row for a figure that the user has hidden. */
export const hiddenAmount = '••••';

export function amountOrDots(amount: bigint, unit: Unit, isHidden: boolean): string {
  return isHidden ? hiddenAmount : AmountFormatter.format(amount, unit, { group: true });
}
