import { AmountFormatter, type Unit } from './amount_formatter';

interface NamedUnit extends Unit {
  readonly ticker: string;
}

/** "1,234.5678 ZANO". With `displayDecimals: asset.decimals` it has every digit that there is. */
export function amountText(
  amount: bigint,
  unit: NamedUnit,
  options: { readonly displayDecimals?: number } = {},
): string {
  return `${AmountFormatter.format(amount, unit, { ...options, group: true })} ${unit.ticker}`;
}
