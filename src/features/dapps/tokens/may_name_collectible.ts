import type { Asset } from '#/core/assets/asset';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';

/** Nobody takes more units for next to nothing. */
const smallNumber = 10n ** 12n;

/**
 * Collectibles leave by the same calls as other tokens: "7 units" may be the seventh of them, and worth a house. Others, such
 * as names, have numbers so large that nobody has as many units of anything. A page can have the wallet know them as tokens.
 */
export function mayNameCollectible(amount: bigint, token: Asset | null): boolean {
  return (
    (token === null || token.decimals === 0) &&
    (amount < smallNumber || isEffectivelyUnlimitedAllowance(amount))
  );
}

interface TokenPayment {
  readonly amount: bigint;
  readonly number?: bigint | null;
  readonly token: Asset | null;
}

/** Tells equal ones among those to a payee. Each of a collection is another one, however near its number is. */
export function tokenPaymentOf(payee: string, { amount, number, token }: TokenPayment): string {
  const isNumbered = typeof number === 'bigint' || mayNameCollectible(amount, token);
  return `${payee} ${isNumbered ? `${number ?? ''}#` : ''}${amount}`;
}
