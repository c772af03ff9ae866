/*
 * Checks what people are told about typed data before they sign it, up to the description that
 * structuredDataOf returns. Each case goes through read, which builds a message, parses it and
 * describes it for one account in a wallet that holds a single token. The cases share small
 * message fragments and vary a field, the contract or the text of the type itself. They run from
 * standards that are read in full, through types that merely resemble one, to ether, named tokens
 * and prices.
 */
import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import type { JsonObject } from '#/core/utils/json_object';
import { erc20TransferCallData } from '#/core/wallet/accounts/erc20_call_data';
import { publishedTypes as published, typedDataOf } from '../testing/typed_data_of';
import { EthTypedData } from './eth_typed_data';
import { structuredDataOf } from './read_typed_data';

const account = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const stranger = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
const market = '0x9008D19f58AAbD9eD0D60971565AA8510560ab41';
const keeper = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
const usdt = VerifiedAssets.usdtOnEthereum;
/**
 * This token is the contract that most permits are signed for, and also the one asset in the list
 * that read passes on.
 */
const token = usdt.contract ?? '';
const transfer = erc20TransferCallData(5n, stranger);
const everything = 2n ** 256n - 1n;

/**
 * Most cases need only a type and a message. The contract matters because some standards take it
 * for the token, some for the spender and some for the account that sends a call.
 */
function read(
  type: string,
  message: JsonObject,
  verifyingContract: string = token,
  domain: JsonObject = { chainId: 1 },
) {
  // The contract is spread in last, so a case that passes its own domain, such as an empty one
  // without a chain, still names the contract it means.
  const data = EthTypedData.parse(typedDataOf(type, message, { ...domain, verifyingContract }), 'V4');
  expect(data.digest).toHaveLength(32);
  return structuredDataOf(data, account, [usdt]);
}

/**
 * Fragments name just the fields that decide a case. The type has a nonce and a deadline, too,
 * which this one leaves out.
 */
const permit = { owner: account, spender: stranger, value: 5 };
const five = { token, amount: 5 };
const call = { from: account, to: token, data: transfer };
/**
 * The amount moves from 2 to 5. For what is given away the higher end counts, so one such offer
 * reads as 5, and two of them in a tree add up to 10.
 */
const offered = { itemType: 1, token, startAmount: 2, endAmount: 5 };
const offer = { offerer: account, offer: [offered] };
const sale = { maker: account, makerToken: token, makerAmount: 5 };
/**
 * Leaves out fields such as unlimited and pieces, which toMatchObject then doesn't compare.
 */
const allows = (spender: string, amount = 5n) => ({ kind: 'tokenApprove', spender, amount });
const pays = { kind: 'tokenTransfer', to: stranger, amount: 5n };

// Each row has a type, a message, the contract that takes the signature and the order expected of
// it. Where a standard names no party, as in the market rows, the spender is that contract. The
// contract of a shared account is the account itself, and its call goes to the token. A true flag
// reads as the highest amount, and two entries for one token become a single order: 5 + 5 = 10.
test.each<readonly [keyof typeof published, JsonObject, string, object]>([
  ['permit', permit, token, allows(stranger)],
  ['permitOfDai', { holder: account, spender: stranger, allowed: true }, token, allows(stranger, everything)],
  ['permitOfCollectible', { spender: stranger, tokenId: 5 }, token, allows(stranger)],
  ['permitForAll', { operator: stranger, approved: true }, token, allows(stranger, everything)],
  ['permitSingle', { spender: stranger, details: five }, keeper, allows(stranger)],
  ['permitBatch', { spender: stranger, details: [five, five] }, keeper, allows(stranger, 10n)],
  ['permitTransfer', { spender: stranger, permitted: five }, keeper, allows(stranger)],
  ['permitBatchTransfer', { spender: stranger, permitted: [five] }, keeper, allows(stranger)],
  ['permitAuction', { spender: stranger, permitted: five }, keeper, allows(stranger)],
  ['permitCurvedAuction', { spender: stranger, permitted: five }, keeper, allows(stranger)],
  ['transfer', { from: account, to: stranger, value: '0X05' }, token, pays],
  ['receive', { from: account, to: stranger, value: 5 }, token, pays],
  ['forward', call, market, pays],
  ['olderForward', call, market, pays],
  ['timedForward', call, market, pays],
  ['metaTransaction', { from: account, functionSignature: transfer }, token, pays],
  ['sharedAccount', { to: token, data: transfer }, stranger, pays],
  ['olderSharedAccount', { to: token, data: transfer }, stranger, pays],
  ['marketOrder', offer, market, allows(market)],
  ['marketOrders', { tree: [[offer, offer]] }, market, allows(market, 10n)],
  ['batchSale', { sellToken: token, sellAmount: 5 }, market, allows(market)],
  ['limitSale', sale, market, allows(market)],
  ['quotedSale', sale, market, allows(market)],
  ['directSale', sale, market, allows(market)],
  ['extensibleSale', { maker: account, makerAsset: token, makingAmount: 5 }, market, allows(market)],
  ['auctionedSale', { owner: account, srcToken: token, srcAmount: 5 }, market, allows(market)],
  ['newerAuctionedSale', { owner: account, srcToken: token, srcAmount: 5 }, market, allows(market)],
])('says what a signature does that is a published standard: %s', (name, message, contract, order) => {
  const { isUnseen, named, orders } = read(published[name], message, contract);
  // Addresses may differ in the case of their letters, so both sides are compared in lowercase.
  // JSON has no bigint and would throw, which is why textOf writes them as text first.
  const lowercase = (value: unknown) => JSON.parse(JSON.stringify(value, textOf).toLowerCase());
  // A list has to match in length as well, so this also proves that there is exactly one order.
  expect(lowercase(orders)).toMatchObject([lowercase({ ...order, contract: token })]);
  // Compared on its own with the original asset, since the lowercasing above changes its texts,
  // too.
  expect(orders[0]).toMatchObject({ token: usdt });
  expect({ isUnseen, named }).toEqual({ isUnseen: false, named: [] });
});

// The two types keep the call in different fields. In the first it goes to the address in the
// message, in the second to the contract that takes the signature.
test.each<readonly [keyof typeof published, JsonObject, string]>([
  ['forward', { from: account, to: token }, market],
  ['metaTransaction', { from: account }, token],
])(
  'an amount that was cut short goes on with the address that relayers add: %s',
  (name, message, contract) => {
    // An approve call whose second word stops after 12 of its 32 bytes. The 20 bytes of the
    // signer's address, added behind it, fill the word exactly: 12 + 20 = 32.
    const allowance = `0x095ea7b3${stranger.slice(2).padStart(64, '0')}${'00'.repeat(12)}`;
    const { orders } = read(
      published[name],
      { ...message, data: allowance, functionSignature: allowance },
      contract,
    );
    // The amount is thus the address itself read as a number, between 2^158 and 2^159, although
    // the page wrote nothing but zeros there.
    expect(orders).toMatchObject([{ amount: BigInt(account), unlimited: true }]);
  },
);

/**
 * Stands below the test that uses it, which works because test bodies run after the whole module
 * has been evaluated.
 */
const textOf = (_: string, value: unknown) => (typeof value === 'bigint' ? `${value}` : value);

const witness = published.permitWitness;
/**
 * Has to be the exact text of the struct within the witness type, or the replacement in the case
 * with two kinds of permissions would change nothing.
 */
const permissions = 'TokenPermissions(address token,uint256 amount)';
/**
 * Holds the fields of a call and of a permit at once, so that a type that mixes the two finds real
 * values for either reading.
 */
const relayed = { ...call, ...permit };

/** Each speaks of a token, and some contract that people trust may take it for something else. */
test.each<readonly [what: string, signed: Parameters<typeof read>]>([
  ['a further field', [published.permit.replace(')', ',bytes more)'), permit]],
  ['a field less', [published.permit.replace(',uint256 nonce', ''), permit]],
  [
    'another order of fields',
    [published.permit.replace(/(address owner),(address spender)/, '$2,$1'), permit],
  ],
  ['another kind of number', [published.permit.replace('uint256 value', 'uint128 value'), permit]],
  ['another name of the type', [published.permit.replace('Permit', 'PermitV2'), permit]],
  ['a name in other letters', [published.permit.replace('Permit', 'permit'), permit]],
  ['a space at the end of a name', [published.permit.replace('value', 'value '), { ...permit, 'value ': 5 }]],
  ['a call in a permit', [published.olderForward.replace('ForwardRequest', 'Permit'), relayed]],
  ['a permit in a call', [published.forward.replace('(', '(address spender,'), relayed]],
  ['another sponsored call', ['SponsoredCall(address to,bytes data)', call]],
  ['a nested permit', [`Gift(Permit permit)${published.permit}`, { permit }]],
  ['a list of permits', [`Gifts(Permit[] permits)${published.permit}`, { permits: [permit] }]],
  [
    'a market order inside another',
    [
      `Compact(address sponsor,OrderComponents mandate)${published.marketOrder.replace(/(OrderComponents.*?\))(.*)/, '$2$1')}`,
      { sponsor: account, mandate: offer },
    ],
  ],
  [
    'other items in a market order',
    [published.marketOrder.replaceAll('uint8 itemType', 'uint16 itemType'), offer],
  ],
  ['a list of market orders', [published.marketOrders.replace('[2][2]', '[3]'), { tree: [offer] }]],
  ['a market order with a price of its own', [published.marketOrder.replace(')', ',uint256 price)'), offer]],
  ['an order of an unknown market', ['Order(address sellToken,uint256 sellAmount)', { sellToken: token }]],
  [
    'a witness that comes first',
    [witness.replace(/\((.*?),(Trade witness)\)/, '($2,$1)'), { permitted: five }, keeper],
  ],
  [
    'other permissions, and the right ones under another name',
    [
      witness
        .replace(permissions, `My${permissions}TokenPermissions(uint256 amount,address token)`)
        .replace('(address offerer', '(MyTokenPermissions mine'),
      { permitted: five },
      keeper,
    ],
  ],
  ['a witness for another contract', [witness, { spender: stranger, permitted: five }, market]],
  ["the other side of somebody's sale", [published.directSale, { ...sale, maker: stranger }]],
  ["somebody else's permit", [published.permit, { ...permit, owner: stranger }]],
  [
    'a program for a shared account that looks like a payment',
    [published.sharedAccount, { to: token, data: transfer, operation: 1 }],
  ],
])('nothing made up reads as harmless, nor as an order that it only resembles: %s', (_, signed) => {
  // An undefined price means that nothing is for sale, while null would mean a sale at an unknown
  // price. Most rows fail because their type isn't a standard's exact text. The others have the
  // right type, but another signer, a contract that doesn't keep allowances, or a program to run.
  expect(read(...signed)).toMatchObject({ isUnseen: true, orders: [], price: undefined });
});

// Here the order itself is read, and isUnseen has to warn of the rest. The reason is a missing
// chain, ether that goes along, or a rule of the standard. In the last row both halves of that
// rule hold: bit 249 is set, and the wallet doesn't know the sold token.
test.each<readonly [what: string, signed: Parameters<typeof read>]>([
  ['what a caller of "Permit2" makes of the rest', [witness, { spender: stranger, permitted: five }, keeper]],
  [
    'the same for several tokens',
    [published.permitBatchWitness, { spender: stranger, permitted: [five] }, keeper],
  ],
  ['for all networks', [published.permit, permit, token, {}]],
  ['coins, too', [published.sharedAccount, { to: token, data: transfer, value: 1 }]],
  ['a fee for anybody', [published.sharedAccount, { to: token, data: transfer, gasPrice: 1 }]],
  ['coins with a relayed call', [published.forward, { ...call, value: 1 }]],
  ['a fee for a sale', [published.batchSale, { sellToken: token, sellAmount: 5, feeAmount: 1 }]],
  [
    "somebody else's offer beside the own one",
    [published.marketOrders, { tree: [[offer, { ...offer, offerer: stranger }]] }],
  ],
  [
    'what a contract takes that poses as a token',
    [
      published.extensibleSale,
      { maker: account, makerAsset: stranger, makingAmount: 5, makerTraits: `${2n ** 249n}` },
    ],
  ],
])('a standard that gives away more than its tokens says so beside them: %s', (_, signed) => {
  const { isUnseen, orders } = read(...signed);
  expect(orders).toHaveLength(1);
  expect(isUnseen).toBe(true);
});

// The market's address plays the shared account here. Plain ether is read in full, but data that
// can't be decoded or a fee leaves the signature unseen. A program drops the ether call as well,
// because the whole message then counts as unread.
test.each<readonly [what: string, order: JsonObject, shown: object]>([
  ['to somebody', {}, { isUnseen: false, etherCall: { kind: 'nativeTransfer', to: stranger, value: 5n } }],
  [
    'with a call that nobody can read',
    { data: '0x12345678' },
    { isUnseen: true, etherCall: { kind: 'contractCall', to: stranger, value: 5n } },
  ],
  ['and pays a fee', { gasPrice: 1 }, { isUnseen: true, etherCall: { kind: 'nativeTransfer', value: 5n } }],
  ['to no one, but runs a program', { operation: 1 }, { isUnseen: true, etherCall: null }],
])('a shared account sends ether %s', (_, order, shown) => {
  expect(read(published.sharedAccount, { to: stranger, value: 5, ...order }, market)).toMatchObject(shown);
});

test('a signature that nobody can read names the tokens that it speaks of', () => {
  const trade = 'Trade(address user,address[] giveTokens,address any)';
  const message = { user: account, giveTokens: [stranger, stranger], any: token.toLowerCase() };
  // The token that the wallet knows comes first, though it is last in the message and in lowercase
  // there. The address that is listed twice appears once, and that of the user not at all.
  expect(read(trade, message, market).named).toEqual([
    { id: usdt.id, ticker: 'USDT' },
    { id: `ethereum:${stranger.toLowerCase()}`, ticker: null },
  ]);
  const vote = 'Ballot(uint256 proposalId,uint8 support,address voter)';
  expect(read(vote, { voter: account }, market).named).toEqual([]);
});

/**
 * One item of what an offer asks for, in ether unless a case sets another itemType. The two
 * amounts are where the price starts and where it ends.
 */
const ether = (amounts: readonly [number, number], recipient = account, itemType = 0) => ({
  itemType,
  recipient,
  startAmount: amounts[0],
  endAmount: amounts[1],
});

const inEther = (value: bigint) => ({ kind: 'nativeTransfer', to: account, value });

// Only what goes to the account counts, at the lower end: of 9 falling to 1 for the account and 5
// for a stranger, 1 is left. Null stands for a price that can't be told, such as two currencies or
// several offers, and differs from a price of zero.
test.each<readonly [what: string, orders: readonly JsonObject[], price: object | null]>([
  [
    'the lower end of a price that moves',
    [{ ...offer, consideration: [ether([9, 1]), ether([5, 5], stranger)] }],
    inEther(1n),
  ],
  ['nothing', [{ ...offer, consideration: [ether([9, 9], stranger)] }], inEther(0n)],
  [
    'tokens',
    [{ ...offer, consideration: [{ ...ether([9, 9], account, 1), token }] }],
    { kind: 'tokenTransfer', token: usdt, amount: 9n },
  ],
  ['two tokens', [{ ...offer, consideration: [ether([9, 9]), ether([9, 9], account, 1)] }], null],
  [
    'a collectible',
    [
      {
        ...offer,
        consideration: [{ ...ether([1, 1], account, 2), token: stranger, identifierOrCriteria: 77 }],
      },
    ],
    { contract: stranger, amount: 1n, number: 77n },
  ],
  [
    'any of a collection',
    [{ ...offer, consideration: [{ ...ether([1, 1], account, 4), token: stranger }] }],
    { contract: stranger, amount: 1n, number: null },
  ],
  [
    "what somebody else's offer brings",
    [{ ...offer, offerer: stranger, consideration: [ether([9, 9])] }],
    null,
  ],
  ['one of several offers', [{ ...offer, consideration: [ether([9, 9])] }, offer], null],
])('who offers something reads what they receive at least: %s', (_, orders, price) => {
  // The tree has room for more orders than a case names. Orders that offer nothing are dropped
  // before they are counted, or a lone offer would pass for one of several and lose its price.
  expect(read(published.marketOrders, { tree: [orders] }, market)).toMatchObject({ price });
  // A type with a single order has no place for several, so just the lone offers are read that
  // way, too, and have to give the same price.
  if (orders.length === 1) {
    expect(read(published.marketOrder, orders[0] ?? {}, market)).toMatchObject({ price });
  }
});

const sevenDollars = { kind: 'tokenTransfer', token: usdt, amount: 7n };
const swap = { sellToken: stranger, sellAmount: 5, buyToken: token, buyAmount: 7 };
const extensible = { maker: account, makerAsset: token, takerAsset: token, takingAmount: 7 };
/**
 * Mixed case on purpose: the mark has to be recognized however its letters are written.
 */
const etherMark = `0x${'Ee'.repeat(20)}`;
const delta = { owner: account, srcToken: stranger, destToken: etherMark, destAmount: 7 };

// A receiver other than the account brings the price to zero, and a left-out one counts as the
// account. The ether mark means ether only in markets that pay it. For the partner's fee, the low
// 8 bits of 0x3c8 are 0xc8, or 200, so 10,000 becomes 10,000 × 9,800 / 10,000 = 9,800.
test.each<readonly [type: keyof typeof published, order: JsonObject, price: object | null]>([
  ['batchSale', swap, sevenDollars],
  ['batchSale', { ...swap, receiver: account }, sevenDollars],
  ['batchSale', { ...swap, receiver: stranger }, { amount: 0n }],
  ['batchSale', { ...swap, buyToken: etherMark }, inEther(7n)],
  ['directSale', { ...sale, takerToken: token, takerAmount: 7 }, sevenDollars],
  // Nobody has to pay there for what has no contract.
  ['limitSale', { ...sale, takerToken: etherMark, takerAmount: 7 }, { kind: 'tokenTransfer', token: null }],
  ['extensibleSale', { ...extensible, takerAsset: etherMark }, { kind: 'tokenTransfer', token: null }],
  ['limitSale', { ...sale, takerToken: stranger, takerAmount: 7 }, { token: null, contract: stranger }],
  ['extensibleSale', extensible, sevenDollars],
  ['extensibleSale', { ...extensible, receiver: stranger }, { amount: 0n }],
  ['extensibleSale', { ...extensible, makerTraits: `${2n ** 249n}` }, null],
  ['auctionedSale', delta, inEther(7n)],
  ['newerAuctionedSale', { ...delta, destAmount: 10_000, partnerAndFee: 0x3c8 }, inEther(9_800n)],
  ['newerAuctionedSale', { ...delta, beneficiary: stranger }, inEther(0n)],
  ['newerAuctionedSale', { ...delta, bridge: { destinationChainId: 10 } }, null],
  ['permitAuction', { permitted: five, spender: stranger }, null],
])('who sells tokens reads what comes to them at least: %s of %j', (type, order, price) => {
  const contract = type === 'permitAuction' ? keeper : market;
  // The check of isUnseen keeps the null rows honest: an unseen signature has its price replaced
  // with null, so they would pass for the wrong reason.
  expect(read(published[type], order, contract)).toMatchObject({ isUnseen: false, price });
});

// The type and message are those that give a price at the market. With another contract the price
// is null, not left out: the tokens are still for sale, for nobody knows what.
test('nobody vouches for the price at a contract that only takes the same orders', () => {
  expect(read(published.batchSale, swap, stranger).price).toBeNull();
});
