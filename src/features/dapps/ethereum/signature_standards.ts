import { readMarketOrders } from './read_market_orders';
import { everything, type Gift, type SignatureEffect, type TokenEffect } from './signature_effect';
import type { SignedValues } from './signed_values';
import { isAllowanceKeeper } from './token_call_of';

interface Standard {
  /** All of the type as contracts hash it. One that ends with a comma goes on as its contract's callers like. */
  readonly type: string;
  /** Which field says whose word it is. Without one that is whoever has signed. */
  readonly signer?: string;
  /** `contract` is the one that takes the signature, and `account` the one that gives it. */
  readonly read: (message: SignedValues, contract: string, account: string) => SignatureEffect;
}

const details = 'PermitDetails(address token,uint160 amount,uint48 expiration,uint48 nonce)';
const permissions = 'TokenPermissions(address token,uint256 amount)';
const singleUse = 'address spender,uint256 nonce,uint256 deadline';
const authorization =
  'address from,address to,uint256 value,uint256 validAfter,uint256 validBefore,bytes32 nonce';
const relayed = 'address from,address to,uint256 value,uint256 gas,uint256 nonce';
const shared = 'address to,uint256 value,bytes data,uint8 operation,uint256 safeTxGas';
const refund = 'uint256 gasPrice,address gasToken,address refundReceiver,uint256 nonce';
const traded = 'address makerToken,address takerToken,uint128 makerAmount,uint128 takerAmount';
const marketItem =
  'uint8 itemType,address token,uint256 identifierOrCriteria,uint256 startAmount,uint256 endAmount';
const marketItems = `ConsiderationItem(${marketItem},address recipient)OfferItem(${marketItem})`;
const marketOrder =
  'OrderComponents(address offerer,address zone,OfferItem[] offer,ConsiderationItem[] consideration,uint8 orderType,uint256 startTime,uint256 endTime,bytes32 zoneHash,uint256 salt,bytes32 conduitKey,uint256 counter)';

/** In an order's last number. What such a one adds can have a contract that poses as the sold token take a collectible. */
const extension = 1n << 249n;

/**
 * The only signatures of which the wallet says what they do. A page can make up any other with any names in it, and some
 * contract that holds people's tokens may take it. So nothing here goes by a part of a type, or by how a name looks.
 */
const standards: readonly Standard[] = [
  // A token's own allowances.
  {
    type: 'Permit(address owner,address spender,uint256 value,uint256 nonce,uint256 deadline)',
    signer: 'owner',
    read: (permit, token) => allowance(permit, [{ token, amount: permit.number('value') }]),
  },
  {
    type: 'Permit(address holder,address spender,uint256 nonce,uint256 expiry,bool allowed)',
    signer: 'holder',
    read: (permit, token) => allowance(permit, [{ token, amount: permit.flag('allowed') ? everything : 0n }]),
  },
  {
    type: 'Permit(address spender,uint256 tokenId,uint256 nonce,uint256 deadline)',
    read: (permit, token) => allowance(permit, [{ token, amount: permit.number('tokenId') }]),
  },
  {
    type: 'PermitForAll(address operator,bool approved,uint256 nonce,uint256 deadline)',
    read: (permit, token) => ({
      kind: 'allowance',
      party: permit.address('operator'),
      gifts: [{ token, amount: permit.flag('approved') ? everything : 0n }],
    }),
  },
  // Those of "Permit2".
  {
    type: `PermitSingle(PermitDetails details,address spender,uint256 sigDeadline)${details}`,
    read: (permit) => allowance(permit, [permit.struct('details')].map(namedGift)),
  },
  {
    type: `PermitBatch(PermitDetails[] details,address spender,uint256 sigDeadline)${details}`,
    read: (permit) => allowance(permit, permit.structs('details').map(namedGift)),
  },
  ...[
    `PermitTransferFrom(TokenPermissions permitted,${singleUse})${permissions}`,
    `PermitBatchTransferFrom(TokenPermissions[] permitted,${singleUse})${permissions}`,
    `PermitWitnessTransferFrom(TokenPermissions permitted,${singleUse},`,
    `PermitBatchWitnessTransferFrom(TokenPermissions[] permitted,${singleUse},`,
  ].map(
    (type): Standard => ({
      type,
      read: (permit) => ({
        ...allowance(permit, permit.structs('permitted').map(namedGift)),
        kind: 'once',
      }),
    }),
  ),
  // Payments that somebody else sends off.
  ...['TransferWithAuthorization', 'ReceiveWithAuthorization'].map(
    (name): Standard => ({
      type: `${name}(${authorization})`,
      signer: 'from',
      read: (payment, token) => ({
        kind: 'payment',
        party: payment.address('to'),
        gifts: [{ token, amount: payment.number('value') }],
      }),
    }),
  ),
  // Calls that somebody else sends off.
  ...[
    `${relayed},bytes data`,
    `${relayed},uint48 deadline,bytes data`,
    `${relayed},bytes data,uint256 validUntil`,
  ].map(
    (members): Standard => ({
      type: `ForwardRequest(${members})`,
      signer: 'from',
      read: (call) => ({
        kind: 'call',
        from: call.address('from'),
        to: call.address('to'),
        data: call.bytes('data'),
        isPart: call.number('value') > 0n,
      }),
    }),
  ),
  {
    type: 'MetaTransaction(uint256 nonce,address from,bytes functionSignature)',
    signer: 'from',
    read: (call, to) => ({
      kind: 'call',
      from: call.address('from'),
      to,
      data: call.bytes('functionSignature'),
    }),
  },
  // People who share an account sign its calls. It can leave them to another program, and pay a fee to anybody.
  ...['baseGas', 'dataGas'].map(
    (gas): Standard => ({
      type: `SafeTx(${shared},uint256 ${gas},${refund})`,
      read: (call, from) => ({
        kind: 'call',
        from,
        to: call.address('to'),
        data: call.bytes('data'),
        isPart: ['value', 'operation', 'gasPrice'].some((name) => call.number(name) > 0n),
      }),
    }),
  ),
  // Markets for collectibles. Who offers several things there can sign all the orders at once.
  {
    type: `${marketOrder}${marketItems}`,
    read: (order, market, account) => readMarketOrders([order], market, account),
  },
  {
    type: `BulkOrder(OrderComponents[2] tree)${marketItems}${marketOrder}`,
    read: (orders, market, account) => readMarketOrders(orders.structs('tree'), market, account),
  },
  // Markets for tokens. In some of them both sides sign the same, and who takes an offer gives the other token.
  {
    type: 'Order(address sellToken,address buyToken,address receiver,uint256 sellAmount,uint256 buyAmount,uint32 validTo,bytes32 appData,uint256 feeAmount,string kind,bool partiallyFillable,string sellTokenBalance,string buyTokenBalance)',
    read: (order, market) => ({
      ...sale(market, order.address('sellToken'), order.number('sellAmount')),
      isPart: order.number('feeAmount') > 0n,
    }),
  },
  ...[
    `LimitOrder(${traded},uint128 takerTokenFeeAmount,address maker,address taker,address sender,address feeRecipient,bytes32 pool,uint64 expiry,uint256 salt)`,
    `RfqOrder(${traded},address maker,address taker,address txOrigin,bytes32 pool,uint64 expiry,uint256 salt)`,
    `OtcOrder(${traded},address maker,address taker,address txOrigin,uint256 expiryAndNonce)`,
  ].map(
    (type): Standard => ({
      type,
      signer: 'maker',
      read: (order, market) => sale(market, order.address('makerToken'), order.number('makerAmount')),
    }),
  ),
  {
    type: 'Order(uint256 salt,address maker,address receiver,address makerAsset,address takerAsset,uint256 makingAmount,uint256 takingAmount,uint256 makerTraits)',
    signer: 'maker',
    read: (order, market) => ({
      ...sale(market, order.address('makerAsset'), order.number('makingAmount')),
      canPose: (order.number('makerTraits') & extension) > 0n,
    }),
  },
  {
    type: 'Order(address owner,address beneficiary,address srcToken,address destToken,uint256 srcAmount,uint256 destAmount,uint256 expectedDestAmount,uint256 deadline,uint256 nonce,uint256 partnerAndFee,bytes permit,Bridge bridge)Bridge(uint256 maxRelayerFee,uint256 destinationChainId,address outputToken,address multiCallHandler)',
    signer: 'owner',
    read: (order, market) => sale(market, order.address('srcToken'), order.number('srcAmount')),
  },
];

interface SignedMessage {
  /** As contracts hash it. */
  readonly type: string;
  readonly values: SignedValues;
  readonly contract: string;
  readonly account: string;
}

/** Null for all that is no standard, and for the word of somebody else. Throws a `FormatException` for missing values. */
export function readStandardSignature(message: SignedMessage): SignatureEffect | null {
  const { account, contract, values } = message;
  const type = message.type.replace(/^(BulkOrder\(OrderComponents)(?:\[2\])+/, '$1[2]');
  const standard = standards.find((known) =>
    known.type.endsWith(',')
      ? isAllowanceKeeper(contract) && type.startsWith(known.type) && type.includes(`)${permissions}`)
      : type === known.type,
  );
  const isOwn = !standard?.signer || values.address(standard.signer).toLowerCase() === account.toLowerCase();
  return standard && isOwn ? standard.read(values, contract, account) : null;
}

function allowance(permit: SignedValues, gifts: readonly Gift[]): TokenEffect {
  return { kind: 'allowance', party: permit.address('spender'), gifts };
}

function namedGift(permitted: SignedValues): Gift {
  return { token: permitted.address('token'), amount: permitted.number('amount') };
}

function sale(market: string, token: string, amount: bigint): TokenEffect {
  return { kind: 'once', party: market, gifts: [{ token, amount }] };
}
