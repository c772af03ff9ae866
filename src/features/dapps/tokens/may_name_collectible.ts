import type { Asset } from '#/core/assets/asset';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';
import type { TokenIntent, TokenPieces } from './token_intent';

/** Nobody takes more units for next to nothing. */
const smallNumber = 10n ** 12n;

/** Of a payment or an allowance. */
interface TokenAmount {
  readonly amount: bigint;
  readonly number?: bigint | null;
  /** Null for a token that the wallet doesn't know. */
  readonly token: Asset | null;
  /** What the contract of such a one says. Null: it has none. */
  readonly decimals?: number | null;
}

/**
 * Collectibles leave by the same calls as other tokens: "7 units" may be the seventh of them, and worth a house. Their contracts
 * have no decimals. Where nobody can tell, the number does: others, such as names, have some so large that nobody has as many
 * units of anything. A page can have the wallet know them as tokens.
 */
function mayNameCollectible({ amount, token, decimals = token?.decimals }: TokenAmount): boolean {
  if (decimals) {
    // Some keep both, and take a small amount for a number. Nobody moves a trillionth of a token.
    return amount > 0n && amount * smallNumber < 10n ** BigInt(decimals);
  }
  return decimals === null || amount < smallNumber || isEffectivelyUnlimitedAllowance(amount);
}

/** Whether people could take the number of a collectible for an amount. One that the rows name beside it isn't the amount. */
export function amountMayBeNumber(intent: TokenIntent): boolean {
  return intent.kind === 'tokenTransfer'
    ? typeof intent.number !== 'bigint' && mayNameCollectible(intent)
    : intent.number === undefined &&
        !intent.unlimited &&
        (isOfferedAsCollectible(intent.pieces) || mayNameCollectible(intent));
}

/** Contracts of some tokens keep both, and take a small amount for the number of a collectible. */
function isOfferedAsCollectible(pieces: TokenPieces | null = null): boolean {
  return pieces !== null && !isEffectivelyUnlimitedAllowance(pieces.count);
}

/** Tells equal ones of the same token. Each of a collection is another one, however near its number is. */
export function tokenAmountText({ number, ...asked }: TokenAmount): string {
  const isNumbered = typeof number === 'bigint' || mayNameCollectible(asked);
  return `${isNumbered ? `${number ?? ''}#` : ''}${asked.amount}`;
}
