import { everything } from '../tokens/token_call_of';
import type { TokenPieces } from '../tokens/token_intent';
import type { SignedValues } from './signed_values';

/** How much of a token somebody gives away. */
export interface TokenGift {
  readonly token: string;
  readonly amount: bigint;
  /** If its contract keeps collectibles. */
  readonly pieces?: TokenPieces | null;
}

/**
 * Who may take an amount may take less, and again. For a contract that keeps collectibles that is the number of one: of any up
 * to it, that is.
 */
export const anyPieces: TokenPieces = { count: everything, number: null };

/** What markets call the kinds of things that change hands. */
const ether = 0n;
const collectible = 2n;
const oneOfManyAlike = 3n;
/** Of these whoever buys it names the number. */
const anyOfCollection = 4n;

export function giftsInOffer(offer: SignedValues): readonly TokenGift[] {
  return offer.structs('offer').map((item) => {
    const token = item.address('token');
    const [kind, number] = [item.amount('itemType'), item.amount('identifierOrCriteria')];
    if (kind >= anyOfCollection) {
      return { token, amount: everything };
    }
    const [, count] = amountsOf(item);
    const pieces = kind === collectible || kind === oneOfManyAlike ? { count, number } : anyPieces;
    // A token that is called a collectible takes its number for an amount.
    return { token, amount: kind === collectible ? number : count, pieces };
  });
}

/** What the market pays the account at least. Null: not in ether. */
export function etherForOffer(offer: SignedValues, account: string): bigint | null {
  const items = offer.structs('consideration').filter((item) => item.address('recipient') === account);
  return items.every((item) => item.amount('itemType') === ether)
    ? items.reduce((sum, item) => sum + amountsOf(item)[0], 0n)
    : null;
}

/** They move from one to the other while the offer stands. */
function amountsOf(item: SignedValues): readonly [least: bigint, most: bigint] {
  const [start, end] = [item.amount('startAmount'), item.amount('endAmount')];
  return start < end ? [start, end] : [end, start];
}
