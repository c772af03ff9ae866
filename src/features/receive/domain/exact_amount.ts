import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';

interface ExactAmount {
  readonly atomic: bigint;
  /** Without more zeros than it needs. */
  readonly text: string;
}

/** What is left of the amount when digits that the asset doesn't have are cut off; null when that is nothing. */
export function exactAmount(text: string, decimals: number): ExactAmount | null {
  const atomic = decimalToAtomic(text, decimals);
  return atomic ? { atomic, text: atomicToDecimal(atomic, decimals) } : null;
}
