import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { asBigInt } from '#/core/wallet/engine/engine_value';

/** More digits than any amount has, and few enough to count with. */
const longestText = 100;

/** An amount as the engine gives it, for people and pages: 1500000000000 with 12 decimals is "1.5". */
export function formatAtomicAmount(value: unknown, decimals: number): string {
  return atomicToDecimal(asBigInt(value), decimals);
}

interface ParseOptions {
  /** Digits beyond the decimals don't count. Otherwise nothing with such digits is an amount. */
  readonly truncate?: boolean;
}

/** An amount as a page writes it. Null for what is none. */
export function parseDecimalAmount(
  value: unknown,
  decimals: number,
  { truncate = false }: ParseOptions = {},
): bigint | null {
  const text = ['string', 'number', 'bigint'].includes(typeof value) ? `${value}`.trim() : '';
  const isTooExact = (text.split('.')[1]?.length ?? 0) > decimals;
  return text.length > longestText || (isTooExact && !truncate) ? null : decimalToAtomic(text, decimals);
}
