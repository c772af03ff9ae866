import type { Asset } from '#/core/assets/asset';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { isEffectivelyUnlimitedAllowance } from '../tokens/is_effectively_unlimited_allowance';
import { isTokenIntent, type TokenIntent } from '../tokens/token_intent';
import { decodeEthCalldata, type EthTxIntent } from './decode_eth_calldata';
import {
  anyPieces,
  giftsInOffer,
  priceOfOffer,
  type SignedPrice,
  type TokenGift,
} from './read_market_offers';
import { type SignatureStandard, seesToPrice, signatureStandardOf } from './signature_standards';
import type { SignedValues } from './signed_values';

interface SignedMessage {
  /** As contracts hash it. */
  readonly type: string;
  readonly values: SignedValues;
  /** The one that takes the signature. */
  readonly contract: string;
  readonly account: string;
}

export interface ReadSignature {
  /** What somebody can take of each token. Those that the wallet knows come first, because a page chooses their order. */
  readonly orders: readonly TokenIntent[];
  /** What the contract that takes the signature does with ether. Null: nothing. */
  readonly etherCall: EthTxIntent | null;
  /** Nothing but these can come of the signature. */
  readonly isWhole: boolean;
  /** What a market pays for them at least. Null: nobody can tell. Left out: they aren't for sale. */
  readonly price?: EthTxIntent | null;
  /** Until when somebody can take them for it, in seconds since 1970. Left out: they aren't for sale. */
  readonly end?: number;
  /** They belong to an account that the person shares with others. */
  readonly isShared?: boolean;
}

export const unreadSignature: ReadSignature = {
  orders: [],
  etherCall: null,
  isWhole: false,
};

/** What whoever gets a signature can do with it. Throws a `FormatException` for missing values. */
export function readSignature(message: SignedMessage, tokens: readonly Asset[]): ReadSignature {
  const { account, contract, type, values } = message;
  const standard = signatureStandardOf(type, contract);
  const { program, signer } = standard ?? {};
  const isForeign = signer !== undefined && values.address(signer) !== account;
  if (!standard || isForeign || (program && values.amount(program) > 0n)) {
    return unreadSignature;
  }
  // Bulk orders are filled up with empty ones to a number that the market takes.
  const offers = standard.offers?.(values).filter((offer) => offer.structs('offer').length > 0) ?? [];
  const found = standard.call
    ? callIn(message, standard, tokens)
    : together(standard.offers ? offers.flatMap(giftsInOffer) : giftsIn(message, standard)).map((gift) =>
        orderFor(gift, message, standard, tokens),
      );
  const [known, unknown] = [found.filter(({ token }) => token), found.filter(({ token }) => !token)];
  const givesMore =
    offers.some((offer) => offer.address('offerer') !== account) ||
    standard.givesMore?.(values, unknown.length === 0);
  const etherCall = etherCallIn(message, standard);
  const isRead = etherCall ? etherCall.kind === 'nativeTransfer' : found.length > 0;
  const [offer, ...others] = offers;
  const price = offer
    ? others.length === 0
      ? priceOfOffer(offer, account)
      : null
    : standard.price?.(values, account);
  const lastEnd = offers.reduce((last, one) => Math.max(last, Number(one.amount('endTime'))), 0);
  return {
    orders: [...known, ...unknown],
    etherCall,
    isWhole: isRead && !givesMore,
    isShared: program !== undefined,
    end: offer ? lastEnd : standard.end?.(values),
    price: price && (seesToPrice(contract) ? paymentOf(price, account) : null),
  };
}

function callIn(
  { contract, values }: SignedMessage,
  { call = '', signer, to }: SignatureStandard,
  tokens: readonly Asset[],
): readonly TokenIntent[] {
  const [target, owner] = [to, signer].map((name) => (name ? values.address(name) : contract));
  const data = values.bytes(call);
  // Relayers write the signer after the data, where a token reads on if an amount was cut short.
  const relayed = signer ? `${data}${values.address(signer).slice(2)}` : data;
  const [intent, asWritten] = [relayed, data].map((read) =>
    decodeEthCalldata(read, target ?? contract, tokens, 0n, owner),
  );
  const isOdd = asWritten && isTokenIntent(asWritten) && asWritten.isOdd;
  return intent && isTokenIntent(intent) ? [{ ...intent, isOdd }] : [];
}

/** Without the tokens that it moves, which are read as those of any call. */
function etherCallIn(
  { values }: SignedMessage,
  { call = '', to = '', value }: SignatureStandard,
): EthTxIntent | null {
  const ether = value ? values.amount(value) : 0n;
  if (ether === 0n) {
    return null;
  }
  const intent = decodeEthCalldata(values.bytes(call), values.address(to), [], ether);
  return intent.kind === 'contractCall' ? { ...intent, ofToken: null } : intent;
}

/** Anybody can give a token any name, also one that the person has added: only those count that the app knows. */
function paymentOf({ amount, number, standard, token: contract }: SignedPrice, to: string): EthTxIntent {
  if (contract === null) {
    return { kind: 'nativeTransfer', to, value: amount };
  }
  const assetId = erc20AssetId(contract);
  const token = AssetRegistry.verifiedAsset(assetId);
  return { kind: 'tokenTransfer', contract, assetId, to, amount, number, standard, token };
}

function giftsIn(
  { contract, values }: SignedMessage,
  { amount = '', list, token }: SignatureStandard,
): readonly TokenGift[] {
  return (list ? values.structs(list) : [values]).map((struct) => ({
    token: token ? struct.address(token) : contract,
    amount: struct.amount(amount),
    pieces: token ? anyPieces : null,
  }));
}

/** Each token once. */
function together(gifts: readonly TokenGift[]): readonly TokenGift[] {
  const sums = new Map<string, TokenGift>();
  for (const gift of gifts) {
    const earlier = sums.get(gift.token);
    const count = (earlier?.pieces?.count ?? 0n) + (gift.pieces?.count ?? 0n);
    const sum = earlier && {
      token: gift.token,
      amount: earlier.amount + gift.amount,
      pieces: earlier.pieces && gift.pieces ? { count, number: null } : null,
    };
    sums.set(gift.token, sum ?? gift);
  }
  return [...sums.values()];
}

function orderFor(
  { amount, pieces = null, token: contract }: TokenGift,
  { contract: taker, values }: SignedMessage,
  { kind, party: partyField }: SignatureStandard,
  tokens: readonly Asset[],
): TokenIntent {
  const assetId = erc20AssetId(contract);
  const token = tokens.find(({ id }) => id === assetId) ?? null;
  const party = partyField ? values.address(partyField) : taker;
  const unlimited = isEffectivelyUnlimitedAllowance(amount);
  return kind === 'payment'
    ? { kind: 'tokenTransfer', contract, assetId, to: party, amount, token }
    : {
        kind: 'tokenApprove',
        contract,
        assetId,
        spender: party,
        amount,
        pieces,
        adds: kind === 'once',
        unlimited,
        token,
      };
}
