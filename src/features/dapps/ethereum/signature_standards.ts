import { isAllowanceKeeper } from '../tokens/token_call_of';
import type { SignedPrice } from './read_market_offers';
import type { SignedValues } from './signed_values';

/** What contracts make of a signature. All else here are names of its fields. */
export interface SignatureStandard {
  /** All of the type as contracts hash it. One that ends with a comma goes on as the callers of "Permit2" like. */
  readonly type: string;
  /** Whose word it is. Without it, that is whoever has signed. */
  readonly signer?: string;
  /** Who gets the tokens, or may take them. Without it, that is the contract, such as a market. */
  readonly party?: string;
  /** Structs that have a token and an amount each. Without it, the message has them itself. */
  readonly list?: string;
  /** Without it, the contract is the token. */
  readonly token?: string;
  readonly amount?: string;
  /** The data of a call that the contract takes for that of its signer. */
  readonly call?: string;
  /** Where such a call goes, if not to the contract itself. */
  readonly to?: string;
  /** How much ether goes there with it. */
  readonly value?: string;
  /** Above zero it is no call: the account runs what stands there as its own program, whatever the data looks like. */
  readonly program?: string;
  /** Offers of collectibles, each of which somebody can take alone. */
  readonly offers?: (message: SignedValues) => readonly SignedValues[];
  /** An allowance takes the place of the earlier one, unless somebody can take the tokens a single time. */
  readonly kind?: 'payment' | 'once';
  /** What the account gets at least for what it sells. Null: nobody can tell. */
  readonly price?: (order: SignedValues, account: string) => SignedPrice | null;
  /** Until when somebody can take an offer, in seconds since 1970. */
  readonly end?: (order: SignedValues) => number;
  /** Whether somebody can take more than these tokens. */
  readonly givesMore?: (message: SignedValues, areTokensKnown: boolean) => boolean;
}

const details = 'PermitDetails(address token,uint160 amount,uint48 expiration,uint48 nonce)';
const permissions = 'TokenPermissions(address token,uint256 amount)';
const permitted = 'permitted,address spender,uint256 nonce,uint256 deadline';
const auctionInfo =
  'OrderInfo(address reactor,address swapper,uint256 nonce,uint256 deadline,address additionalValidationContract,bytes additionalValidationData)';
const auction = `DutchOutput(address token,uint256 startAmount,uint256 endAmount,address recipient)${auctionInfo}`;
const curvedAuction = `NonlinearDutchDecay(uint256 relativeBlocks,int256[] relativeAmounts)${auctionInfo}`;
const curved = 'address token,uint256 startAmount,NonlinearDutchDecay curve';
const authorization =
  'address from,address to,uint256 value,uint256 validAfter,uint256 validBefore,bytes32 nonce';
const relayed = 'address from,address to,uint256 value,uint256 gas,uint256 nonce';
const shared = 'address to,uint256 value,bytes data,uint8 operation,uint256 safeTxGas';
const refund = 'uint256 gasPrice,address gasToken,address refundReceiver,uint256 nonce';
const item =
  'uint8 itemType,address token,uint256 identifierOrCriteria,uint256 startAmount,uint256 endAmount';
const items = `ConsiderationItem(${item},address recipient)OfferItem(${item})`;
const offer =
  'OrderComponents(address offerer,address zone,OfferItem[] offer,ConsiderationItem[] consideration,uint8 orderType,uint256 startTime,uint256 endTime,bytes32 zoneHash,uint256 salt,bytes32 conduitKey,uint256 counter)';
const auctioned =
  'address owner,address beneficiary,address srcToken,address destToken,uint256 srcAmount,uint256 destAmount';
const traded = 'address makerToken,address takerToken,uint128 makerAmount,uint128 takerAmount';

const isAny =
  (...names: readonly string[]) =>
  (message: SignedValues) =>
    names.some((name) => message.amount(name) > 0n);
/** An order with this bit can have a contract that poses as the sold token take a collectible, and another one set the price. */
const extension = 1n << 249n;
const isExtended = (order: SignedValues) => (order.amount('makerTraits') & extension) > 0n;

function endIn(name: string) {
  return (order: SignedValues) => Number(order.amount(name));
}

const nobody = `0x${'0'.repeat(40)}`;
/** Nothing, if it goes to somebody else. Who names nobody gets it themselves. */
const priceIn =
  (token: string, amount: string, receiver?: string) =>
  (order: SignedValues, account: string): SignedPrice => ({
    token: order.address(token),
    amount:
      receiver === undefined || [account, nobody].includes(order.address(receiver))
        ? order.amount(amount)
        : 0n,
  });
/**
 * Some markets write this in the place of a token, and pay ether. Others only call what stands there, and take it for paid when
 * no contract refuses.
 */
const etherMark = /^0xe{40}$/i;
const priceOrEtherIn =
  (...names: Parameters<typeof priceIn>) =>
  (order: SignedValues, account: string): SignedPrice => {
    const price = priceIn(...names)(order, account);
    return etherMark.test(price.token ?? '') ? { ...price, token: null } : price;
  };

const permit = { party: 'spender' };
const keeperPermit = { ...permit, token: 'token', amount: 'amount' };
const transferPermit = { ...keeperPermit, list: 'permitted', kind: 'once' } as const;
/**
 * "Permit2" itself takes no more than these tokens. But the caller reads what follows, and some take it for the person's word
 * on all that they have deposited there.
 */
const witnessPermit = { ...transferPermit, givesMore: () => true };
/** Nobody but the caller sees to its price, and a page can name any. */
const auctionPermit = { ...transferPermit, price: () => null, end: endIn('deadline') };
const payment = { signer: 'from', party: 'to', amount: 'value', kind: 'payment' } as const;
const relayedCall = { signer: 'from', to: 'to', call: 'data', givesMore: isAny('value') };
/** It can pay a fee to anybody. */
const sharedCall = {
  to: 'to',
  call: 'data',
  value: 'value',
  program: 'operation',
  givesMore: isAny('gasPrice'),
};
/** In some markets both sides sign the same, and who takes an offer gives the other token. */
const sale = {
  signer: 'maker',
  token: 'makerToken',
  amount: 'makerAmount',
  kind: 'once',
  price: priceIn('takerToken', 'takerAmount'),
  end: endIn('expiry'),
} as const;
/** A partner of the market can keep as many hundredths of a percent. */
const withoutPartnerFee = (price: SignedPrice, order: SignedValues): SignedPrice => {
  const fee = BigInt.asUintN(8, order.amount('partnerAndFee'));
  return { ...price, amount: (price.amount * (10_000n - fee)) / 10_000n };
};
const auctionedSale: Omit<SignatureStandard, 'type'> = {
  signer: 'owner',
  token: 'srcToken',
  amount: 'srcAmount',
  kind: 'once',
  end: endIn('deadline'),
  price: (order, account) =>
    order.structs('bridge').some((bridge) => bridge.amount('destinationChainId') > 0n)
      ? null
      : withoutPartnerFee(priceOrEtherIn('destToken', 'destAmount', 'beneficiary')(order, account), order),
};

/**
 * The only signatures of which the wallet says what they do. A page can make up any other with any names in it, and some
 * contract that holds people's tokens may take it: so nothing here goes by how a name looks. Where a part of a type is left to
 * others, the sheet says that there can be more to it.
 */
const standards: readonly SignatureStandard[] = [
  {
    type: 'Permit(address owner,address spender,uint256 value,uint256 nonce,uint256 deadline)',
    ...permit,
    signer: 'owner',
    amount: 'value',
  },
  {
    type: 'Permit(address holder,address spender,uint256 nonce,uint256 expiry,bool allowed)',
    ...permit,
    signer: 'holder',
    amount: 'allowed',
  },
  {
    type: 'Permit(address spender,uint256 tokenId,uint256 nonce,uint256 deadline)',
    ...permit,
    amount: 'tokenId',
  },
  {
    type: 'PermitForAll(address operator,bool approved,uint256 nonce,uint256 deadline)',
    party: 'operator',
    amount: 'approved',
  },
  {
    type: `PermitSingle(PermitDetails details,address spender,uint256 sigDeadline)${details}`,
    ...keeperPermit,
    list: 'details',
  },
  {
    type: `PermitBatch(PermitDetails[] details,address spender,uint256 sigDeadline)${details}`,
    ...keeperPermit,
    list: 'details',
  },
  { type: `PermitTransferFrom(TokenPermissions ${permitted})${permissions}`, ...transferPermit },
  { type: `PermitBatchTransferFrom(TokenPermissions[] ${permitted})${permissions}`, ...transferPermit },
  {
    type: `PermitWitnessTransferFrom(TokenPermissions ${permitted},V2DutchOrder witness)${auction}${permissions}V2DutchOrder(OrderInfo info,address cosigner,address baseInputToken,uint256 baseInputStartAmount,uint256 baseInputEndAmount,DutchOutput[] baseOutputs)`,
    ...auctionPermit,
  },
  {
    type: `PermitWitnessTransferFrom(TokenPermissions ${permitted},V3DutchOrder witness)${curvedAuction}${permissions}V3DutchInput(${curved},uint256 maxAmount,uint256 adjustmentPerGweiBaseFee)V3DutchOrder(OrderInfo info,address cosigner,uint256 startingBaseFee,V3DutchInput baseInput,V3DutchOutput[] baseOutputs)V3DutchOutput(${curved},address recipient,uint256 minAmount,uint256 adjustmentPerGweiBaseFee)`,
    ...auctionPermit,
  },
  { type: `PermitWitnessTransferFrom(TokenPermissions ${permitted},`, ...witnessPermit },
  { type: `PermitBatchWitnessTransferFrom(TokenPermissions[] ${permitted},`, ...witnessPermit },
  { type: `TransferWithAuthorization(${authorization})`, ...payment },
  { type: `ReceiveWithAuthorization(${authorization})`, ...payment },
  { type: `ForwardRequest(${relayed},bytes data)`, ...relayedCall },
  { type: `ForwardRequest(${relayed},uint48 deadline,bytes data)`, ...relayedCall },
  { type: `ForwardRequest(${relayed},bytes data,uint256 validUntil)`, ...relayedCall },
  {
    type: 'MetaTransaction(uint256 nonce,address from,bytes functionSignature)',
    signer: 'from',
    call: 'functionSignature',
  },
  { type: `SafeTx(${shared},uint256 baseGas,${refund})`, ...sharedCall },
  { type: `SafeTx(${shared},uint256 dataGas,${refund})`, ...sharedCall },
  { type: `${offer}${items}`, offers: (order) => [order] },
  { type: `BulkOrder(OrderComponents[2] tree)${items}${offer}`, offers: (orders) => orders.structs('tree') },
  {
    type: 'Order(address sellToken,address buyToken,address receiver,uint256 sellAmount,uint256 buyAmount,uint32 validTo,bytes32 appData,uint256 feeAmount,string kind,bool partiallyFillable,string sellTokenBalance,string buyTokenBalance)',
    token: 'sellToken',
    amount: 'sellAmount',
    kind: 'once',
    price: priceOrEtherIn('buyToken', 'buyAmount', 'receiver'),
    end: endIn('validTo'),
    givesMore: isAny('feeAmount'),
  },
  {
    type: `LimitOrder(${traded},uint128 takerTokenFeeAmount,address maker,address taker,address sender,address feeRecipient,bytes32 pool,uint64 expiry,uint256 salt)`,
    ...sale,
  },
  {
    type: `RfqOrder(${traded},address maker,address taker,address txOrigin,bytes32 pool,uint64 expiry,uint256 salt)`,
    ...sale,
  },
  {
    type: `OtcOrder(${traded},address maker,address taker,address txOrigin,uint256 expiryAndNonce)`,
    ...sale,
    end: (order) => Number(order.amount('expiryAndNonce') >> 192n),
  },
  {
    type: 'Order(uint256 salt,address maker,address receiver,address makerAsset,address takerAsset,uint256 makingAmount,uint256 takingAmount,uint256 makerTraits)',
    ...sale,
    token: 'makerAsset',
    amount: 'makingAmount',
    end: (order) =>
      Number(BigInt.asUintN(40, order.amount('makerTraits') >> 80n)) || Number.POSITIVE_INFINITY,
    price: (order, account) =>
      isExtended(order) ? null : priceIn('takerAsset', 'takingAmount', 'receiver')(order, account),
    givesMore: (order, areTokensKnown) => !areTokensKnown && isExtended(order),
  },
  {
    type: `Order(${auctioned},uint256 expectedDestAmount,uint256 deadline,uint256 nonce,uint256 partnerAndFee,bytes permit,Bridge bridge)Bridge(uint256 maxRelayerFee,uint256 destinationChainId,address outputToken,address multiCallHandler)`,
    ...auctionedSale,
  },
  {
    type: `Order(${auctioned},uint256 expectedAmount,uint256 deadline,uint8 kind,uint256 nonce,uint256 partnerAndFee,bytes permit,bytes metadata,Bridge bridge)Bridge(bytes4 protocolSelector,uint256 destinationChainId,address outputToken,int8 scalingFactor,bytes protocolData)`,
    ...auctionedSale,
  },
];

/** By all of the type. Bulk orders are trees of any height. */
export function signatureStandardOf(encodedType: string, contract: string): SignatureStandard | undefined {
  const type = encodedType.replace(/^(BulkOrder\(OrderComponents)(?:\[2\])+/, '$1[2]');
  return standards.find((standard) =>
    standard.type.endsWith(',')
      ? isAllowanceKeeper(contract) && type.startsWith(standard.type) && type.includes(`)${permissions}`)
      : type === standard.type,
  );
}

const payingMarkets = new Set([
  '0x00000000000000adc04c56bf30ac9d3c0aaf14dc',
  '0x0000000000000068f116a894984e2db1123eb395',
  '0x0000000000bbf5c5fd284e657f01bd000933c96d',
  '0x111111125421ca6dc452d289314280a0f8842a65',
  '0x9008d19f58aabd9ed0d60971565aa8510560ab41',
  '0xdef1c0ded9bec7f1a1670819833240f027b25eff',
]);

/** Whether a contract sees to the price in an order. Anybody can make one that takes the same orders, and pays nothing. */
export function seesToPrice(contract: string): boolean {
  return payingMarkets.has(contract.toLowerCase());
}
