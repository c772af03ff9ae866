import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import type { Asset } from '#/core/assets/asset';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { isHexData } from '../frame/hex_data';
import { parseQuantity } from '../frame/parse_quantity';
import { isEffectivelyUnlimitedAllowance } from '../tokens/is_effectively_unlimited_allowance';
import type { TokenIntent, TokenPieces } from '../tokens/token_intent';
import { decodeEthCalldata } from './decode_eth_calldata';
import type { EthTypedDataSummary } from './eth_typed_data';
import { isAddressShaped } from './require_account';

/**
 * A call of a contract that somebody else sends off: many collections take them, others from a contract that they trust. People
 * who share an account sign them, too.
 */
const relayedCall = /^(?:MetaTransaction|SafeTx|\w*ForwardRequest|SponsoredCall\w*)$/;
/** Some contracts take one under any name that a page likes, with anything else in it. These are always there. */
const partsOfCall = ['from', 'to', 'gas', 'data'];
/** What such a call can take beside that: coins, whatever another program takes, and a fee. */
const besideCall = /^(?:value|operation|gasPrice)$/;
/** A payment of a token, which whoever has the signature sends off. */
const payment = /^(?:Transfer|Receive)WithAuthorization$/;
/** An allowance for one payment, which takes the place of no earlier one. */
const singleUse = /^Permit\w*TransferFrom$/;
/** Where "Permit2" names its tokens. Pages add what they like to an order for one payment, and name tokens there, too. */
const permittedOnce = /^permitted(?:\[\d+\])?\.token$/;
const permitted = /^details(?:\[\d+\])?\.token$/;
/** The orders of markets for collectibles. What a page adds to others can look like one of them. */
const marketOrder = /^(?:OrderComponents|BulkOrder)$/;
const offered = /(?:^|\.)offer\[\d+\]\.token$/;
/** What markets for tokens call the one that somebody sells, and how much of it. */
const sold: ReadonlyMap<string, string> = new Map([
  ['sellToken', 'sellAmount'],
  ['makerToken', 'makerAmount'],
  ['makerAsset', 'makerAmount'],
  ['srcToken', 'srcAmount'],
]);
/** What some of them take on top. */
const besideSale = /^feeAmount$/;
/** How much of it a token's own order lets somebody take. A collectible names itself, or all of its kind. */
const allowed = ['value', 'allowed', 'tokenId', 'approved'];
const everything = 2n ** 256n - 1n;

/**
 * Which tokens others can take with a signature alone, as far as the usual names tell: each token has an allowance of its own,
 * "Permit2" one for several of them, and markets take what somebody offers, for however little. Those that the wallet knows
 * come first, because a page chooses their order.
 */
export function tokenOrdersIn(
  summary: EthTypedDataSummary,
  tokens: readonly Asset[],
  account: string,
): readonly TokenIntent[] {
  const { fields, primaryType, verifyingContract } = summary;
  const values = new Map(fields);
  if (isRelayedCall(summary)) {
    return signedCallIn(values, verifyingContract, tokens);
  }
  const isPayment = payment.test(primaryType);
  const spender = values.get(isPayment ? 'to' : primaryType === 'PermitForAll' ? 'operator' : 'spender');
  const isOffer =
    spender === undefined && (marketOrder.test(primaryType) || fields.some(([path]) => sold.has(path)));
  const party = addressIn(isOffer ? verifyingContract : spender);
  // Some markets have both sides sign the same, and who takes an offer gives the other token.
  const isTaker = isOffer && addressIn(values.get('maker') ?? account) !== addressIn(account);
  if (party === null || isTaker) {
    return [];
  }
  const isSingleUse = singleUse.test(primaryType);
  const adds = isSingleUse || fields.some(([path]) => sold.has(path));
  const largest = largestAmounts(fields);
  const own = allowed.flatMap((path) => givenAt(path, largest) ?? []).slice(0, 1);
  const place = isOffer ? offered : isSingleUse ? permittedOnce : permitted;
  const named = fields.flatMap(([path, token]) => {
    const amount = (isOffer && sold.get(path)) || (place.test(path) && path.replace(/token$/, 'amount'));
    const gift = amount ? givenAt(amount, largest) : null;
    return gift ? [[token, gift] as const] : [];
  });
  const gifts = new Map<string, Given>();
  for (const [address, gift] of [...own.map((gift) => [verifyingContract, gift] as const), ...named]) {
    const contract = addressIn(address);
    const earlier = contract && gifts.get(contract);
    if (contract) {
      gifts.set(contract, earlier ? together(earlier, gift) : gift);
    }
  }
  const orders = [...gifts].map(([contract, { amount, pieces }]): TokenIntent => {
    const assetId = erc20AssetId(contract);
    const token = tokens.find(({ id }) => id === assetId) ?? null;
    const unlimited = isEffectivelyUnlimitedAllowance(amount);
    return isPayment
      ? { kind: 'tokenTransfer', contract, assetId, to: party, amount, token }
      : { kind: 'tokenApprove', contract, assetId, spender: party, amount, pieces, adds, unlimited, token };
  });
  return [...orders.filter(({ token }) => token), ...orders.filter(({ token }) => !token)];
}

interface Given {
  readonly amount: bigint;
  /** If the contract keeps collectibles. */
  readonly pieces: TokenPieces | null;
}

/** How much the order gives away of a token whose amount stands there. */
function givenAt(path: string, largest: ReadonlyMap<string, bigint>): Given | null {
  const count = largest.get(path);
  if (count === undefined) {
    return null;
  }
  const besideIt = (name: string) => largest.get(path.replace(/(?<=\.)amount$/, name));
  const [kind, number = 0n] = path.endsWith('.amount')
    ? [besideIt('itemType'), besideIt('identifierOrCriteria')]
    : [];
  switch (kind) {
    case 2n:
      // A token that is called a collectible takes its number for an amount.
      return { amount: number, pieces: { count, number } };
    case 3n:
      return { amount: count, pieces: { count, number } };
    case 4n:
    case 5n:
      return { amount: everything, pieces: null }; // Whoever buys it names the number.
    default:
      return { amount: count, pieces: null };
  }
}

function together(one: Given, other: Given): Given {
  const count = (one.pieces?.count ?? 0n) + (other.pieces?.count ?? 0n);
  const pieces = one.pieces && other.pieces ? { count, number: null } : null;
  return { amount: one.amount + other.amount, pieces };
}

/** Whether nothing but these orders can come of the signature. */
export function isAllIn(orders: readonly TokenIntent[], summary: EthTypedDataSummary): boolean {
  const beside = isRelayedCall(summary) ? besideCall : besideSale;
  const takesMore = summary.fields.some(
    ([path, value]) => beside.test(path) && parseQuantity(value.toLowerCase()) !== 0n,
  );
  return orders.length > 0 && !takesMore;
}

function isRelayedCall({ fields, primaryType }: EthTypedDataSummary): boolean {
  const has = (name: string) => fields.some(([path]) => path === name);
  return relayedCall.test(primaryType) || partsOfCall.every(has);
}

function signedCallIn(
  values: ReadonlyMap<string, string>,
  verifyingContract: string | null,
  tokens: readonly Asset[],
): readonly TokenIntent[] {
  const data = (values.get('data') ?? values.get('functionSignature'))?.toLowerCase();
  const contract = addressIn(values.get('to') ?? values.get('target') ?? verifyingContract);
  if (contract === null || !isHexData(data)) {
    return [];
  }
  // A shared account checks its owners' signatures itself.
  const owner = values.get('from') ?? values.get('user') ?? verifyingContract ?? undefined;
  const call = decodeEthCalldata(data, contract, tokens, 0n, owner);
  return call.kind === 'tokenTransfer' || call.kind === 'tokenApprove' ? [call] : [];
}

/** A page can write it with "0X", as all bytes. */
function addressIn(text: string | null | undefined): string | null {
  const address = text?.toLowerCase();
  return isAddressShaped(address) ? toEip55Address(address) : null;
}

/**
 * By where they stand. What an offer takes goes from its "startAmount" to its "endAmount" while it stands. What its maker gives
 * is called "makingAmount", too.
 */
function largestAmounts(fields: EthTypedDataSummary['fields']): ReadonlyMap<string, bigint> {
  const amounts = new Map<string, bigint>();
  for (const [name, value] of fields) {
    const path = name.replace(/(?:start|end)Amount$/, 'amount').replace(/^making/, 'maker');
    const amount = value === 'true' ? everything : parseQuantity(value.toLowerCase());
    if (amount !== null && amount > (amounts.get(path) ?? -1n)) {
      amounts.set(path, amount);
    }
  }
  return amounts;
}
