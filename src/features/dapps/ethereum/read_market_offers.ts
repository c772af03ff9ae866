import type { CollectibleStandard } from '../tokens/contract_reader';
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

/** What a market pays for something at least. */
export interface SignedPrice {
  /** Null for ether. */
  readonly token: string | null;
  readonly amount: bigint;
  /** Which of a collection. Left out or null: any, or each is like the other. */
  readonly number?: bigint | null;
  /** What the token's contract has to know for that. */
  readonly standard?: CollectibleStandard;
}

/** Null: not in one token alone. */
export function priceOfOffer(offer: SignedValues, account: string): SignedPrice | null {
  const items = offer.structs('consideration').filter((item) => item.address('recipient') === account);
  const tokens = items.map((item) => (item.amount('itemType') === ether ? null : item.address('token')));
  const standards = items.map((item) => standardOf(item.amount('itemType')));
  const [token = null] = tokens;
  const [standard] = standards;
  const [only] = items.length === 1 ? items : [];
  const isNumbered = only && [collectible, oneOfManyAlike].includes(only.amount('itemType'));
  return tokens.every((one) => one === token) && standards.every((one) => one === standard)
    ? {
        token,
        amount: items.reduce((sum, item) => sum + amountsOf(item)[0], 0n),
        number: isNumbered ? only.amount('identifierOrCriteria') : null,
        standard,
      }
    : null;
}

function standardOf(kind: bigint): CollectibleStandard | undefined {
  if (kind < collectible) {
    return undefined;
  }
  return kind === collectible || kind === anyOfCollection ? 'single' : 'alike';
}

/** They move from one to the other while the offer stands. */
function amountsOf(item: SignedValues): readonly [least: bigint, most: bigint] {
  const [start, end] = [item.amount('startAmount'), item.amount('endAmount')];
  return start < end ? [start, end] : [end, start];
}
