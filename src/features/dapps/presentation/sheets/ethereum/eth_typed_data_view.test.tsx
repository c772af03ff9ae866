// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import type { JsonObject } from '#/core/utils/json_object';
import { EthTypedData } from '../../../ethereum/eth_typed_data';
import { structuredDataOf } from '../../../ethereum/read_typed_data';
import { withTruePieces } from '../../../ethereum/with_true_pieces';
import { publishedTypes as published, typedDataOf } from '../../../testing/typed_data_of';
import type { TokenDoubts } from '../../../tokens/token_intent';
import { EthTypedDataView } from './eth_typed_data_view';

afterEach(cleanup);

const account = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const contract = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
const keeper = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
const { usdtOnEthereum: usdt } = VerifiedAssets;
const token = usdt.contract ?? '';
/**
 * The largest 160-bit number, as text because a JavaScript number can't hold it exactly. As an
 * amount it reads 'Unlimited', as an end time 'Never'.
 */
const everything = `${2n ** 160n - 1n}`;

/** `decimals` are what contracts say that the wallet doesn't know; collectibles have none. */
function show(
  type: string,
  verifyingContract: string | null,
  message: JsonObject,
  {
    holdings,
    ...known
  }: TokenDoubts & { decimals?: number | null; holdings?: ReadonlyMap<string, bigint> } = {},
) {
  // A null contract leaves the key out of the domain altogether; spreading false adds nothing.
  const domain = { chainId: 1, ...(verifyingContract !== null && { verifyingContract }) };
  // Parses the data, reads its orders for the account with USDT as the only known token, then lays
  // the decimals and doubts of the test over each order. withTruePieces runs last, so that it sees
  // them.
  const data = EthTypedData.parse(typedDataOf(type, message, domain), 'V4');
  const read = structuredDataOf(data, account, [usdt]);
  const subject = { ...read, orders: read.orders.map((order) => withTruePieces({ ...order, ...known })) };
  const requester = { tabId: '', host: 'shop.example', address: account, holdings };
  return render(<EthTypedDataView requester={requester} subject={subject} onAnswer={() => {}} />).container;
}

/**
 * Builds call data from a selector and one word of 64 hex digits per argument, so '1' becomes 63
 * zeros and a 1.
 */
const callOf = (selector: string, ...words: readonly string[]) =>
  `0x${selector}${words.map((word) => word.replace('0x', '').padStart(64, '0')).join('')}`;

test('what somebody has stands above what a page names first, and a list that goes on says so', () => {
  // The addresses run from '10' repeated to '39' repeated, and only the last token is held. It
  // must come first on the sheet although the page names it last.
  const permitted = Array.from({ length: 30 }, (_, place) => ({
    token: `0x${`${place + 10}`.repeat(20)}`,
    amount: 7,
  }));
  const holdings = new Map([[`ethereum:${permitted.at(-1)?.token}`, 7n]]);
  const message = { permitted, spender: contract };
  const container = show(published.permitBatchTransfer, keeper, message, { holdings });
  expect(container.querySelector('dd')?.textContent).toContain('0x39393939');
  // Twenty tokens bring no note; with twenty-one the sheet has to say that there is more than it
  // tells.
  const isUnseenWith = (count: number) =>
    show(published.permitBatchTransfer, keeper, {
      spender: contract,
      permitted: permitted.slice(0, count),
    }).querySelector('[data-key="eth_sign_unseen"]') !== null;
  expect([20, 21].map(isUnseenWith)).toEqual([false, true]);
});

test('what leaves beside the tokens that the sheet names is said above them', () => {
  const call = { to: token, data: callOf('a9059cbb', contract, '1') };
  // The call pays 1 unit of USDT, 0.000001. Without ether the first match is the list with that
  // amount; with 5 ETH beside it a warning has to come before the rows.
  const firstOf = (value: string) =>
    show(published.sharedAccount, contract, { ...call, value }).querySelector('[data-kind], dl');
  expect(firstOf('0')?.textContent).toContain('0.000001 USDT');
  expect(firstOf('5000000000000000000')?.textContent).toContain("can't tell");
});

test('a signature for a person, or for a contract that is no token, says so', () => {
  // Five units at 0 decimals raise the collectible note in each case, so what a doubt adds shows
  // as the key in front of it.
  const keysWith = (doubts: TokenDoubts) =>
    [
      ...show(
        published.permit,
        contract,
        { owner: account, spender: account, value: 5 },
        { decimals: 0, ...doubts },
      ).querySelectorAll('[data-key^="eth_sign_"][data-kind]'),
    ].map((warning) => warning.getAttribute('data-key'));
  expect([{}, { isOdd: true }, { isForPerson: true }].map(keysWith)).toEqual([
    ['eth_sign_collectible'],
    ['eth_sign_unseen', 'eth_sign_collectible'],
    ['eth_sign_personal_spender', 'eth_sign_collectible'],
  ]);
});

/**
 * In seconds. Months start at 0 in Date.UTC, and noon keeps the date the same in time zones less
 * than twelve hours away.
 */
const day = Date.UTC(2027, 0, 31, 12) / 1000;

// The end sits in a different field depending on the kind of order. For batchSale the largest
// 32-bit number means no end, and extensibleSale keeps its time from bit 80 of makerTraits
// upwards, with no traits meaning no end. A permit is no offer, so its deadline gets no such row.
test.each<readonly [type: keyof typeof published, message: JsonObject, end: string | undefined]>([
  [
    'marketOrders',
    { tree: [[{ endTime: day - 9 }, { endTime: day }].map((order) => ({ ...order, offer: [{}] }))] },
    'Jan 31, 2027',
  ],
  ['marketOrder', { offer: [{}], endTime: everything }, 'Never'],
  ['batchSale', { validTo: day }, 'Jan 31, 2027'],
  ['batchSale', { validTo: 2 ** 32 - 1 }, 'Never'],
  ['extensibleSale', { maker: account }, 'Never'],
  ['extensibleSale', { maker: account, makerTraits: `${BigInt(day) << 80n}` }, 'Jan 31, 2027'],
  ['auctionedSale', { owner: account, deadline: day }, 'Jan 31, 2027'],
  ['permitAuction', { deadline: day }, 'Jan 31, 2027'],
  ['permit', { owner: account, deadline: day }, undefined],
])('says until when an offer can be taken: %s with %j', (type, message, end) => {
  const shown = show(published[type], contract, message).querySelector('[data-key="eth_sign_offer_end"] dd');
  // Cuts off the time of day, which depends on the time zone; 'Never' and a missing row pass
  // through unchanged.
  expect(shown?.textContent.replace(/(2027),.*/, '$1')).toBe(end);
});

test('a number that a token with decimals takes for a collectible is no small amount', () => {
  // Both offers share token, number and decimals, and only itemType differs: 1 is a sum of 77
  // units, 2 the piece with the number 77.
  const isNumbered = (itemType: number) =>
    show(
      published.marketOrder,
      contract,
      {
        offerer: account,
        offer: [{ itemType, token: contract, identifierOrCriteria: 77, startAmount: 77, endAmount: 77 }],
      },
      { decimals: 6 },
    ).querySelector('[data-key="eth_sign_collectible"]') !== null;
  expect([1, 2].map(isNumbered)).toEqual([false, true]);
});

const market = '0x9008D19f58AAbD9eD0D60971565AA8510560ab41';

test('who sells collectibles, one or several, reads first what they receive for them', () => {
  const piece = { itemType: 2, token: contract, startAmount: 1, endAmount: 1 };
  // The price names no token and counts as ether: 10^18 wei are 1 ETH. It has to stand first for
  // one piece as well as for two.
  const price = { recipient: account, startAmount: `${10n ** 18n}`, endAmount: `${10n ** 18n}` };
  const shownFor = (offer: readonly JsonObject[], decimals?: null) =>
    show(
      published.marketOrder,
      market,
      { offerer: account, offer, consideration: [price] },
      { decimals },
    ).querySelector('dd')?.textContent;
  expect(shownFor([piece], null)).toBe('1 ETH');
  expect(shownFor([piece, { ...piece, identifierOrCriteria: 1 }], null)).toBe('1 ETH');
});

const pieceOrSum = { itemType: 1, token: contract };
const permittedPiece = { token: contract, amount: 77 };

// In each row somebody can take less than the number signed, or another piece than the one it
// seems to name. So where the contract has no decimals, or 0, the sheet must not present 77 as
// piece 77 and says 'Unlimited' instead.
test.each<readonly [what: string, signed: Parameters<typeof show>]>([
  [
    'parts of an amount that somebody offers',
    [
      published.marketOrder,
      contract,
      { offerer: account, offer: [{ ...pieceOrSum, startAmount: 77, endAmount: 77 }], orderType: 1 },
    ],
  ],
  [
    'two amounts, and a collectible',
    [
      published.marketOrder,
      contract,
      {
        offerer: account,
        offer: [
          { ...pieceOrSum, startAmount: 5, endAmount: 5 },
          { ...pieceOrSum, itemType: 2, identifierOrCriteria: 9, startAmount: 1, endAmount: 1 },
        ],
      },
    ],
  ],
  [
    'less than a permit says',
    [published.permitTransfer, keeper, { permitted: permittedPiece, spender: account }],
  ],
  ['a part of a sale', [published.batchSale, contract, { sellToken: contract, sellAmount: 77 }]],
])('no number stands for a collectible where others can be taken: %s', (_, [type, at, message]) => {
  const shownFor = (decimals?: number | null) =>
    show(type, at, message, { decimals }).querySelector('[data-key="eth_tx_allowance"] dd')?.textContent;
  expect([shownFor(null), shownFor(0)]).toEqual(['Unlimited', 'Unlimited']);
  // With 2 decimals the number is a sum again, so 77 reads 0.77; the pattern leaves room for the
  // row with smaller amounts.
  expect(shownFor(2)).toMatch(/^0\.\d\d$/);
});

test('what nobody can read warns of the tokens in it that somebody has, and of nothing else', () => {
  const trade = 'Refund(address give,address otherToken)';
  const message = { give: token, otherToken: contract };
  const warnings = (type: string, held: bigint) =>
    [
      ...show(type, contract, message, { holdings: new Map([[usdt.id, held]]) }).querySelectorAll(
        '[data-kind]',
      ),
    ].map(({ textContent }) => textContent);
  // The message names USDT, but the sheet warns of it only while some is held: 5 units add a
  // second warning, 0 units none. Ballot declares neither of the address fields, so even a balance
  // adds nothing to the general warning.
  const general = expect.stringContaining("can't tell what this signature does");
  expect(warnings(trade, 5n)).toEqual([general, expect.stringContaining('could move all of your USDT ')]);
  expect(warnings(trade, 0n)).toEqual([general]);
  expect(warnings('Ballot(uint256 proposal,uint8 support)', 5n)).toEqual([general]);
});

test('what a page calls its fields is no word of the wallet', () => {
  // The first name could pass for a label of the wallet. Names from the page must sit in code
  // elements, which sets them apart from the sheet's own words.
  const message = { 'You receive': '500 USDC', note: 'x'.repeat(50) };
  const container = show('Refund(string You receive,string note)', contract, message);
  const names = [...container.querySelectorAll('[data-key="eth_sign_fields"] dt code')];
  expect(names.map(({ textContent }) => textContent)).toEqual(['You receive', 'note']);
});

// The message names the account each time; what matters is where. Execute warns when the account
// itself is the verifying contract, and not because sender names it. PackedUserOperation warns by
// its sender and Delegation by its delegator, even for another contract, while the same address
// under callData or delegate doesn't count.
test.each([
  ['Execute', account.toLowerCase(), 'mode', true],
  ['Execute', contract, 'sender', false],
  ['Execute', null, 'mode', false],
  ['PackedUserOperation', contract, 'sender', true],
  ['PackedUserOperation', contract, 'callData', false],
  ['Delegation', contract, 'delegator', true],
  ['Delegation', contract, 'delegate', false],
])(
  'warns of orders to the own account: %s for %s with it as "%s": %s',
  (primaryType, verifyingContract, field, isWarned) => {
    // Lower case here against mixed case in the account handed to the reader: the comparison has
    // to ignore the case of an address.
    const message = { [field]: account.toLowerCase() };
    const container = show(`${primaryType}(address ${field})`, verifyingContract, message);
    expect(container.querySelector('[data-kind="danger"]') !== null).toBe(isWarned);
  },
);

const unknown = 'Unknown token · 0x5aAeb605…1BeAed';
const five = { token, amount: '5000000' };
const permit = { owner: account, spender: contract };

// The texts are the first values on the sheet, for a token order what is given, to whom, how much
// and, in a sale, what comes back. USDT has 6 decimals, so 5000000 and 0x4c4b40 are both 5 USDT,
// whether '0x' or '0X' stands in front. Where start and end amounts differ, the larger counts, and
// in the batch the known token with the unlimited amount goes ahead of the one that the page names
// first.
test.each<readonly [type: keyof typeof published, at: string, message: JsonObject, texts: readonly string[]]>(
  [
    ['permit', token, { ...permit, value: '0x4c4b40' }, ['USDT', '0xfB691609…c5d359', '5 USDT']],
    [
      'permitOfDai',
      token,
      { holder: account, spender: contract, allowed: true },
      ['USDT', '0xfB691609…c5d359', 'Unlimited'],
    ],
    [
      'receive',
      token,
      { from: account, to: contract, value: '5000000' },
      ['USDT', '0xfB691609…c5d359', '5 USDT'],
    ],
    [
      'permitBatchWitness',
      keeper,
      {
        permitted: [
          { token: contract, amount: 7 },
          { token: token.toLowerCase(), amount: everything },
        ],
        spender: contract,
      },
      ['USDT', '0xfB691609…c5d359', 'Unlimited'],
    ],
    [
      'marketOrders',
      contract,
      {
        tree: [
          [
            {
              offerer: account,
              consideration: [{ token: account, startAmount: 1 }],
              offer: [{ itemType: 1, token, startAmount: 1, endAmount: 5_000_000 }],
            },
          ],
        ],
      },
      ['USDT', '0xfB691609…c5d359', '5 USDT', "This wallet can't tell"],
    ],
    [
      'marketOrder',
      market,
      {
        offerer: account,
        offer: [{ itemType: 2, token: account, identifierOrCriteria: 77, startAmount: 1 }],
      },
      [unknown, '0x9008D19f…60ab41', '77 units', '0 ETH'],
    ],
    [
      'permitOfCollectible',
      account,
      { spender: contract, tokenId: 1_234_567 },
      [unknown, '0xfB691609…c5d359', '1234567 units', '—'],
    ],
    [
      'permitForAll',
      account,
      { operator: contract, approved: true },
      [unknown, '0xfB691609…c5d359', 'Unlimited', '—'],
    ],
    [
      'batchSale',
      market,
      { sellToken: token, buyToken: account, sellAmount: '5000000', buyAmount: 1 },
      ['USDT', '0x9008D19f…60ab41', '5 USDT', `1 units ${unknown}`],
    ],
    [
      'extensibleSale',
      market,
      { maker: account, makerAsset: token, makingAmount: everything, takerAsset: token, takingAmount: 1 },
      ['USDT', '0x9008D19f…60ab41', 'Unlimited', '0.000001 USDT'],
    ],
    [
      'auctionedSale',
      contract,
      { owner: account, srcToken: token, srcAmount: '5000000', bridge: { destinationChainId: 10 } },
      ['USDT', '0xfB691609…c5d359', '5 USDT', "This wallet can't tell"],
    ],
    [
      'metaTransaction',
      account,
      { from: account, functionSignature: callOf('a22cb465', contract, '1').replace('0x', '0X') },
      [unknown, '0xfB691609…c5d359', 'Unlimited', '—'],
    ],
    [
      'sharedAccount',
      account,
      { to: token, data: callOf('23b872dd', account, contract, '4c4b40') },
      ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
    ],
    ['sharedAccount', contract, { to: account, value: `${5n * 10n ** 18n}` }, ['0x5aAeb605…1BeAed', '5 ETH']],
    [
      'forward',
      account,
      { from: account, to: token, data: callOf('a9059cbb', contract, '4c4b40') },
      ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
    ],
    // What a page adds to an order of "Permit2" neither hides nor adds anything.
    [
      'permitWitness',
      keeper,
      {
        permitted: { token: token.replace('0x', '0X'), amount: '0X4C4B40' },
        spender: contract,
        witness: { offerer: account, outputs: [{ token: contract, amount: 9 }, five] },
      },
      ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
    ],
  ],
)('says first what a signature gives away: %s for %s with %j', (type, at, message, texts) => {
  const container = show(published[type], at, message);
  const values = [...container.querySelectorAll('dd')].map(({ textContent }) => textContent);
  expect(values.slice(0, texts.length)).toEqual(texts);
  const warning = container.querySelector('[data-key^="eth_sign_unlimited_warning"]')?.textContent;
  // Of 'Unknown token' with its address the warning names only the part before the dot. Warning
  // and 'Unlimited' must go together in both directions, and a missing warning counts as false.
  const named = `could move all of your ${texts[0]?.split(' · ')[0]} `;
  expect(warning?.includes(named) ?? false).toBe(texts.includes('Unlimited'));
  const numbered = container.querySelector('[data-key="eth_sign_collectible"]') !== null;
  // An amount without known decimals ends in ' units' and then needs the collectible note. What is
  // received, such as '1 units' followed by a token, doesn't end so and needs none.
  expect(numbered).toBe(values.some((value) => value.endsWith(' units')));
});
