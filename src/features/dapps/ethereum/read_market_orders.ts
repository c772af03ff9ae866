import { everything, type Gift, type TokenEffect } from './signature_effect';
import type { SignedValues } from './signed_values';

/** What the markets' contracts call the kinds of things that change hands. */
const ether = 0n;
const collectible = 2n;
const oneOfManyAlike = 3n;
/** Of these whoever buys it names the number. */
const anyOfCollection = 4n;

/** Offers of one account, each of which somebody can take alone. */
export function readMarketOrders(
  orders: readonly SignedValues[],
  market: string,
  account: string,
): TokenEffect {
  // Many are filled up with empty ones to a number that the contract takes.
  const offers = orders.filter((order) => order.structs('offer').length > 0);
  const isOwn = (party: string) => party.toLowerCase() === account.toLowerCase();
  const [only] = offers.length === 1 ? offers : [];
  return {
    kind: 'once',
    party: market,
    gifts: offers.flatMap((order) => order.structs('offer').map(giftIn)),
    isPart: !offers.every((order) => isOwn(order.address('offerer'))),
    price: only
      ? priceOf(only.structs('consideration').filter((item) => isOwn(item.address('recipient'))))
      : null,
  };
}

function giftIn(item: SignedValues): Gift {
  const token = item.address('token');
  const kind = item.number('itemType');
  const number = item.number('identifierOrCriteria');
  const [, count] = amountsOf(item);
  if (kind >= anyOfCollection) {
    return { token, amount: everything };
  }
  // A token that is called a collectible takes its number for an amount.
  const amount = kind === collectible ? number : count;
  const pieces = kind === collectible || kind === oneOfManyAlike ? { count, number } : null;
  return { token, amount, pieces };
}

/** Null: not in ether. */
function priceOf(items: readonly SignedValues[]): bigint | null {
  return items.every((item) => item.number('itemType') === ether)
    ? items.reduce((sum, item) => sum + amountsOf(item)[0], 0n)
    : null;
}

/** They move from one to the other while the offer stands. */
function amountsOf(item: SignedValues): readonly [least: bigint, most: bigint] {
  const [start, end] = [item.number('startAmount'), item.number('endAmount')];
  return start < end ? [start, end] : [end, start];
}
