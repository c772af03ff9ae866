/*
 * Makes EIP-712 typed data from a type in its encoded form and a message that may be partial.
 * `typedDataOf` splits the string into structs, takes the first as the primary type and walks the
 * types from there, keeping the values it was given and putting empty ones elsewhere. The strings
 * in `publishedTypes` are meant as its input, so each starts with its primary struct and declares
 * the structs that this one uses.
 */
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { listTypeOf, TypedDataTypes } from '../ethereum/typed_data_types';

/**
 * Both kinds of item begin with these members; a consideration item adds its recipient at the end.
 * Order counts, as the type hash covers the whole string.
 */
const items =
  'uint8 itemType,address token,uint256 identifierOrCriteria,uint256 startAmount,uint256 endAmount';
/**
 * EIP-712 puts the primary struct first and sorts the others by name, so ConsiderationItem stands
 * before OfferItem.
 */
const marketItems = `ConsiderationItem(${items},address recipient)OfferItem(${items})`;
/**
 * Kept apart from the items because its place changes: in `marketOrder` it is the primary struct
 * and goes first, while in `marketOrders` it is sorted behind OfferItem.
 */
const marketOrder =
  'OrderComponents(address offerer,address zone,OfferItem[] offer,ConsiderationItem[] consideration,uint8 orderType,uint256 startTime,uint256 endTime,bytes32 zoneHash,uint256 salt,bytes32 conduitKey,uint256 counter)';

/** Types that contracts on the network take, as they hash them. */
export const publishedTypes = {
  permit: 'Permit(address owner,address spender,uint256 value,uint256 nonce,uint256 deadline)',
  permitOfDai: 'Permit(address holder,address spender,uint256 nonce,uint256 expiry,bool allowed)',
  permitOfCollectible: 'Permit(address spender,uint256 tokenId,uint256 nonce,uint256 deadline)',
  permitForAll: 'PermitForAll(address operator,bool approved,uint256 nonce,uint256 deadline)',
  permitSingle:
    'PermitSingle(PermitDetails details,address spender,uint256 sigDeadline)PermitDetails(address token,uint160 amount,uint48 expiration,uint48 nonce)',
  permitBatch:
    'PermitBatch(PermitDetails[] details,address spender,uint256 sigDeadline)PermitDetails(address token,uint160 amount,uint48 expiration,uint48 nonce)',
  permitTransfer:
    'PermitTransferFrom(TokenPermissions permitted,address spender,uint256 nonce,uint256 deadline)TokenPermissions(address token,uint256 amount)',
  permitBatchTransfer:
    'PermitBatchTransferFrom(TokenPermissions[] permitted,address spender,uint256 nonce,uint256 deadline)TokenPermissions(address token,uint256 amount)',
  permitAuction:
    'PermitWitnessTransferFrom(TokenPermissions permitted,address spender,uint256 nonce,uint256 deadline,V2DutchOrder witness)DutchOutput(address token,uint256 startAmount,uint256 endAmount,address recipient)OrderInfo(address reactor,address swapper,uint256 nonce,uint256 deadline,address additionalValidationContract,bytes additionalValidationData)TokenPermissions(address token,uint256 amount)V2DutchOrder(OrderInfo info,address cosigner,address baseInputToken,uint256 baseInputStartAmount,uint256 baseInputEndAmount,DutchOutput[] baseOutputs)',
  permitCurvedAuction:
    'PermitWitnessTransferFrom(TokenPermissions permitted,address spender,uint256 nonce,uint256 deadline,V3DutchOrder witness)NonlinearDutchDecay(uint256 relativeBlocks,int256[] relativeAmounts)OrderInfo(address reactor,address swapper,uint256 nonce,uint256 deadline,address additionalValidationContract,bytes additionalValidationData)TokenPermissions(address token,uint256 amount)V3DutchInput(address token,uint256 startAmount,NonlinearDutchDecay curve,uint256 maxAmount,uint256 adjustmentPerGweiBaseFee)V3DutchOrder(OrderInfo info,address cosigner,uint256 startingBaseFee,V3DutchInput baseInput,V3DutchOutput[] baseOutputs)V3DutchOutput(address token,uint256 startAmount,NonlinearDutchDecay curve,address recipient,uint256 minAmount,uint256 adjustmentPerGweiBaseFee)',
  permitWitness:
    'PermitWitnessTransferFrom(TokenPermissions permitted,address spender,uint256 nonce,uint256 deadline,Trade witness)TokenPermissions(address token,uint256 amount)Trade(address offerer,TokenPermissions[] outputs)',
  permitBatchWitness:
    'PermitBatchWitnessTransferFrom(TokenPermissions[] permitted,address spender,uint256 nonce,uint256 deadline,Trade witness)TokenPermissions(address token,uint256 amount)Trade(address offerer,string note)',
  transfer:
    'TransferWithAuthorization(address from,address to,uint256 value,uint256 validAfter,uint256 validBefore,bytes32 nonce)',
  receive:
    'ReceiveWithAuthorization(address from,address to,uint256 value,uint256 validAfter,uint256 validBefore,bytes32 nonce)',
  forward:
    'ForwardRequest(address from,address to,uint256 value,uint256 gas,uint256 nonce,uint48 deadline,bytes data)',
  olderForward: 'ForwardRequest(address from,address to,uint256 value,uint256 gas,uint256 nonce,bytes data)',
  timedForward:
    'ForwardRequest(address from,address to,uint256 value,uint256 gas,uint256 nonce,bytes data,uint256 validUntil)',
  metaTransaction: 'MetaTransaction(uint256 nonce,address from,bytes functionSignature)',
  sharedAccount:
    'SafeTx(address to,uint256 value,bytes data,uint8 operation,uint256 safeTxGas,uint256 baseGas,uint256 gasPrice,address gasToken,address refundReceiver,uint256 nonce)',
  olderSharedAccount:
    'SafeTx(address to,uint256 value,bytes data,uint8 operation,uint256 safeTxGas,uint256 dataGas,uint256 gasPrice,address gasToken,address refundReceiver,uint256 nonce)',
  marketOrder: `${marketOrder}${marketItems}`,
  marketOrders: `BulkOrder(OrderComponents[2][2] tree)${marketItems}${marketOrder}`,
  batchSale:
    'Order(address sellToken,address buyToken,address receiver,uint256 sellAmount,uint256 buyAmount,uint32 validTo,bytes32 appData,uint256 feeAmount,string kind,bool partiallyFillable,string sellTokenBalance,string buyTokenBalance)',
  limitSale:
    'LimitOrder(address makerToken,address takerToken,uint128 makerAmount,uint128 takerAmount,uint128 takerTokenFeeAmount,address maker,address taker,address sender,address feeRecipient,bytes32 pool,uint64 expiry,uint256 salt)',
  quotedSale:
    'RfqOrder(address makerToken,address takerToken,uint128 makerAmount,uint128 takerAmount,address maker,address taker,address txOrigin,bytes32 pool,uint64 expiry,uint256 salt)',
  directSale:
    'OtcOrder(address makerToken,address takerToken,uint128 makerAmount,uint128 takerAmount,address maker,address taker,address txOrigin,uint256 expiryAndNonce)',
  extensibleSale:
    'Order(uint256 salt,address maker,address receiver,address makerAsset,address takerAsset,uint256 makingAmount,uint256 takingAmount,uint256 makerTraits)',
  auctionedSale:
    'Order(address owner,address beneficiary,address srcToken,address destToken,uint256 srcAmount,uint256 destAmount,uint256 expectedDestAmount,uint256 deadline,uint256 nonce,uint256 partnerAndFee,bytes permit,Bridge bridge)Bridge(uint256 maxRelayerFee,uint256 destinationChainId,address outputToken,address multiCallHandler)',
  newerAuctionedSale:
    'Order(address owner,address beneficiary,address srcToken,address destToken,uint256 srcAmount,uint256 destAmount,uint256 expectedAmount,uint256 deadline,uint8 kind,uint256 nonce,uint256 partnerAndFee,bytes permit,bytes metadata,Bridge bridge)Bridge(bytes4 protocolSelector,uint256 destinationChainId,address outputToken,int8 scalingFactor,bytes protocolData)',
} as const;

/** What a page asks to sign: of this type, with these values and nothing in the others. */
export function typedDataOf(encodedType: string, message: JsonObject, domain: JsonObject = {}) {
  // Each match is a name and what its parentheses hold. `Permit(address owner,uint256 value)`
  // becomes ["Permit", [{ name: "owner", type: "address" }, { name: "value", type: "uint256" }]].
  const structs = [...encodedType.matchAll(/([^()]+)\(([^()]*)\)/g)].map(([, name = '', members = '']) => [
    name,
    members.split(',').map((member) => {
      const [type, ...words] = member.split(' ');
      return { name: words.join(' '), type };
    }),
  ]);
  const declared = Object.fromEntries(structs);
  // The order of the string decides: `marketOrders` gives BulkOrder, though OrderComponents is
  // declared as well.
  const primaryType = String(structs[0]?.[0]);
  const types = new TypedDataTypes(declared);
  // Calls itself for list items and struct members, and ends at types that are neither. A missing
  // value is passed down as undefined, so a struct that was left out still comes out whole, with
  // its members empty.
  const filled = (type: string, value: unknown): unknown => {
    const list = listTypeOf(type);
    const members = types.membersOf(type);
    if (list) {
      const items = Array.isArray(value) ? value : [];
      // A list with a length gets exactly that many items: missing ones are filled and surplus
      // ones dropped. One without takes as many as were given, or none. For
      // `OrderComponents[2][2]`, [[a]] becomes two lists of two orders, with a, itself filled up,
      // in the first place and empty orders in the other three.
      return Array.from({ length: list.length ?? items.length }, (_, place) =>
        filled(list.item, items[place]),
      );
    }
    // Built from the declared members, in their order, so a key in the value that the type does
    // not declare is left out. For a plain type only null and undefined give way to the empty
    // value; false, 0 and an empty string stay.
    return members
      ? Object.fromEntries(
          members.map(({ name, type: inner }) => [
            name,
            filled(inner, isJsonObject(value) ? value[name] : undefined),
          ]),
        )
      : (value ?? emptyValueOf(type));
  };
  // Lists the domain members that can be declared, in the order they are declared whatever the
  // order in `domain`. Only those present count: { chainId: 1 } declares `chainId` alone.
  const domainTypes = { name: 'string', chainId: 'uint256', verifyingContract: 'address' };
  // The message is filled up, but the domain is passed on as given.
  return {
    types: {
      EIP712Domain: Object.entries(domainTypes).flatMap(([name, type]) =>
        name in domain ? { name, type } : [],
      ),
      ...declared,
    },
    primaryType,
    domain,
    message: filled(primaryType, message) as JsonObject,
  };
}

function emptyValueOf(type: string): unknown {
  // Bytes of a fixed size need all their zeros, 4 or 32 of them, while open `bytes` is just "0x".
  // The default serves strings and numbers: `uint48` gives 0. A further fixed size, such as
  // bytes16, would get 0 too unless it has a case of its own.
  switch (type) {
    case 'address':
      return `0x${'00'.repeat(20)}`;
    case 'bytes4':
      return '0x00000000';
    case 'bytes32':
      return `0x${'00'.repeat(32)}`;
    case 'bytes':
      return '0x';
    case 'bool':
      return false;
    default:
      return type === 'string' ? '' : 0;
  }
}
