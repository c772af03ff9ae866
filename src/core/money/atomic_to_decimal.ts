import { AmountFormatter } from './amount_formatter';

/** Exact, without trailing zeros: 1500 with 3 decimals is "1.5", 2000 is "2". */
export function atomicToDecimal(atomic: bigint, decimals: number): string {
  return AmountFormatter.format(atomic, { decimals }, { displayDecimals: decimals });
}

export function weiToEthDecimal(wei: bigint): string {
  return atomicToDecimal(wei, 18);
}
