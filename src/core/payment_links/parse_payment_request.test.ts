/*
 * Pins down what `parsePaymentRequest` makes of plain text, links of each chain and web links.
 * Most cases pair a text with the fields it must fill, and `expectRequest` compares the whole
 * request, so a field that was filled by mistake fails the case as well. Where a problem is
 * expected, neither address nor amount is: a refused link leaves nothing that could be paid.
 * Strictness differs by format, so the same slip may be ignored in a Zano link and refused in one
 * of Zcash or Solana.
 */
import { describe, expect, test } from 'vitest';
import { zanoPayLinkDomain } from '#/config/deployment';
import { CoinType } from '../coins/coin_type';
import { parsePaymentRequest } from './parse_payment_request';
import { PaymentRequest } from './payment_request';
import { encodeZip321Memo } from './zip321_memo';

/**
 * Taken from `copyWith`, so a case can only name fields that a request has.
 */
type Expected = Parameters<PaymentRequest['copyWith']>[0];
type Case = readonly [text: string, expected: Expected];

/** Every field that a case leaves out must be empty. */
function expectRequest(text: string, expected: Expected): void {
  expect(parsePaymentRequest(text)).toEqual(PaymentRequest.empty.copyWith(expected));
}

/**
 * Mostly in capitals on purpose: the cases that use it expect the id in lower case.
 */
const assetId = 'd6329B5B1F7C0805B5C345F4957554002A2F557845F64D7645DAE0E051A6498A';
const zanoAssetId = assetId.toLowerCase();

// A colon alone doesn't make a link. Nothing stands before the one in ":bitcoin", and "To whom"
// has a space, so both texts stay whole as an address. Only the blanks around a text are removed.
test.each<Case>([
  ['  \n ', {}],
  [' @alice ', { address: '@alice' }],
  [':bitcoin', { address: ':bitcoin' }],
  ['WC:8a5e5bdc@2?relay-protocol=irn', { problem: 'walletConnect' }],
  ['To whom: 1BPEI6', { address: 'To whom: 1BPEI6' }],
])('plain text and other schemes: %j', expectRequest);

// Their addresses are valid on one of our chains as well: whatever was read here would be paid there.
test.each([
  'litecoin:3P14?amount=5',
  'LITECOIN:3P14?AMOUNT=5',
  'web+litecoin:3P14?amount=5',
  'polygon:0xA1?amount=5',
  'bsc:0xA1@56?value=5e18',
  'base:0xA1',
  'ecash:qpm2qsz?amount=5',
  'pay:bc1q5?amount=5',
  'lightning:lnbc1',
  'mailto:alice@example.com',
])('%s is for another network, and gives nothing to pay', (link) => {
  // Not even the coin is filled in, so the address can't be taken for one of ours.
  expectRequest(link, { problem: 'unknownNetwork' });
});

test.each<[scheme: string, coin: CoinType]>([
  ['BTC', CoinType.bitcoin],
  ['web+bitcoin', CoinType.bitcoin],
  ['xmr', CoinType.monero],
  ['eth', CoinType.ethereum],
  ['bch', CoinType.bitcoinCash],
])('%s: is %s', (scheme, coin) => {
  // The address is the same for each coin, so this also shows that parsing doesn't check whether
  // it suits the chain. The blank after the colon has to go.
  expect(parsePaymentRequest(`${scheme}: 0xA1`)).toMatchObject({ coin, address: '0xA1' });
});

// Not one of them may be read as an amount of the chain's own coin.
test.each<Case>([
  ['tron:T1?amount=5&token=USDT', { coin: CoinType.tron, address: 'T1', amount: '5', assetTicker: 'USDT' }],
  ['TRON:T1?AMOUNT=5&TOKEN=TR7N', { coin: CoinType.tron, address: 'T1', amount: '5', assetTicker: 'TR7N' }],
  [
    'tron:T1?amount=5&contractAddress=TR7N&token=TRX',
    { coin: CoinType.tron, address: 'T1', amount: '5', assetTicker: 'TR7N' },
  ],
  ['tron:TR7N/transfer?address=T1&uint256=5', { coin: CoinType.tron, problem: 'unsupportedRequirement' }],
  [
    'bitcoin:1B?amount=5&asset=USDT',
    { coin: CoinType.bitcoin, address: '1B', amount: '5', assetTicker: 'USDT' },
  ],
  [
    'bitcoin:1B?amount=5&coin=Bitcoin',
    { coin: CoinType.bitcoin, address: '1B', amount: '5', assetTicker: 'BTC' },
  ],
  ['zcash:u1q?amount=5&token=USDT', { coin: CoinType.zcash, problem: 'unsupportedRequirement' }],
  ['zcash:u1q?amount=5&coin=zec', { coin: CoinType.zcash, address: 'u1q', amount: '5' }],
  ['solana:payee?amount=5&token=USDC', { coin: CoinType.solana, problem: 'unsupportedRequirement' }],
  ['solana:payee?amount=5&spl_token=USDC', { coin: CoinType.solana, problem: 'unsupportedRequirement' }],
  [
    'ethereum:0xA1?amount=5&token=0xB2',
    { coin: CoinType.ethereum, address: '0xA1', amount: '5', assetTicker: '0xB2' },
  ],
  [
    'ethereum:0xA1?contractAddress=0xB2&value=5e6',
    { coin: CoinType.ethereum, address: '0xA1', atomicAmount: '5000000', assetTicker: '0xB2' },
  ],
  [
    'ethereum:0xA1?contractAddress=0x0000&value=5e18',
    { coin: CoinType.ethereum, address: '0xA1', amount: '5' },
  ],
  ['ethereum:0xA1?value=1&data=0xa9059cbb', { coin: CoinType.ethereum, action: 'call' }],
  [
    'ethereum:0xA1?amount=5&chainId=137',
    { coin: CoinType.ethereum, address: '0xA1', amount: '5', chainId: 137 },
  ],
  ['monero:4A?tx_amount=5&tx_payment_id=0d', { coin: CoinType.monero, problem: 'unsupportedRequirement' }],
  ['zano:address=Zx1&amount=5&payment_id=0d', { coin: CoinType.zano, problem: 'unsupportedRequirement' }],
])('what is asked for beyond the own coin is kept: %s', expectRequest);

describe('links of Zano, Monero, Bitcoin, TRON and Bitcoin Cash', () => {
  const coin = CoinType.zano;
  // Tolerant on purpose of what doesn't matter: capitals, "+" as a blank, a stray "%" in a
  // comment. Of a repeated amount the last readable one counts, so "amount=4%&amount=5" gives 5,
  // and an empty "amount" doesn't displace "tx_amount". Two different payees are malformed, while
  // the same one given twice is fine. An asset id wins over a ticker, and is recognised under the
  // key "asset" too.
  test.each<Case>([
    ['ZANO:address=Zx1&amount=2', { coin, address: 'Zx1', amount: '2' }],
    ['zano://Zx1?action=SEND&comment=a=b', { coin, address: 'Zx1', action: 'send' }],
    ['zano:action=Escrow&address=Zx1', { coin, action: 'escrow' }],
    ['zano:to=Zx1&tx_amount=+5+&amount=', { coin, address: 'Zx1', amount: '5' }],
    ['zano:Zx1?amount=1&amount=2&=3', { coin, address: 'Zx1', amount: '2' }],
    ['zano:Zx1?address=Zx1', { coin, address: 'Zx1' }],
    ['zano:Zx1?to=Zx2&amount=1', { coin, problem: 'malformed' }],
    ['zano:to=Zx1&address=Zx2', { coin, problem: 'malformed' }],
    ['ZANO:Zx1?AMOUNT=4&LABEL=100%', { coin, address: 'Zx1', amount: '4' }],
    ['zano:Zx1?amount=4&comment=100%+wool&%=%FF', { coin, address: 'Zx1', amount: '4' }],
    ['zano:Zx1?amount=4%&amount=5', { coin, address: 'Zx1', amount: '5' }],
    [`zano:Zx1?asset_id=${assetId}&asset=tdUSD`, { coin, address: 'Zx1', assetId: zanoAssetId }],
    [`zano:Zx1?asset=${assetId}`, { coin, address: 'Zx1', assetId: zanoAssetId }],
    ['zano:Zx1?asset=tdUSD', { coin, address: 'Zx1', assetTicker: 'tdUSD' }],
  ])('%s', expectRequest);

  test('an asset id that is cut short still names an asset, so the amount is not taken for ZANO', () => {
    // Leaves 63 of the 64 hex digits. It no longer passes for an id, and is kept as a ticker
    // rather than dropped.
    const cut = zanoAssetId.slice(1);
    expectRequest(`zano:Zx1?asset_id=${cut}&amount=5`, {
      coin,
      address: 'Zx1',
      amount: '5',
      assetTicker: cut,
    });
  });

  // An amount that was typed for somebody else would be paid in the place of the one that can't be read.
  test.each([
    ['monero:4A?tx_amount=5%&label=a', CoinType.monero],
    ['bitcoin:1B?amount=5%&label=a', CoinType.bitcoin],
    ['BITCOIN:1B?AMOUNT=5&TOKEN=%', CoinType.bitcoin],
    ['ethereum:0xA1?value=5&data=%FF', CoinType.ethereum],
  ])('a broken escape leaves nothing to pay: %s', (link, coin) => {
    // The broken escape is in a parameter that decides what is paid: the amount, the token or the
    // call. In a mere label it does no harm, as "LABEL=5%" among the Ethereum links shows.
    expectRequest(link, { coin, problem: 'malformed' });
  });

  test('an unknown requirement forbids the payment', () => {
    // The prefix "req-" counts in capitals and without a value as well. For these two coins the
    // address and the amount are dropped and only the coin remains, whereas the TRON link below
    // keeps its address.
    expectRequest('bitcoin:bc1q5?amount=1&REQ-escrow=1', { coin: CoinType.bitcoin });
    expectRequest('bitcoincash:qpm2?req-escrow', { coin: CoinType.bitcoinCash });
    expectRequest('tron:T1?req-escrow=1', { coin: CoinType.tron, address: 'T1' });
  });

  // Capitals are common in QR codes. An address in the bech32 or cash format is lowered only when
  // it is all in capitals, since a mix of cases isn't valid there and must not be repaired.
  // Addresses that start with "1" are left alone because case carries meaning in them. The prefix
  // "bitcoincash:" stays only with a cash address in one case, and an address from the parameter
  // "address" is kept as written.
  test.each([
    ['bitcoin:BC1QW508', 'bc1qw508'],
    ['bitcoin:TB1QW508', 'tb1qw508'],
    ['bitcoin:Bc1QW508', 'Bc1QW508'],
    ['bitcoin:1BPEI6', '1BPEI6'],
    ['bitcoin://1BPEI6/?amount=1', '1BPEI6'],
    ['bitcoincash:qpm2qsz', 'bitcoincash:qpm2qsz'],
    ['BITCOINCASH:QPM2QSZ?amount=1', 'bitcoincash:qpm2qsz'],
    ['bitcoincash:Qpm2qsz', 'Qpm2qsz'],
    ['bitcoincash:1BPEI6', '1BPEI6'],
    ['bitcoincash:?address=BITCOINCASH:QPM2QSZ', 'BITCOINCASH:QPM2QSZ'],
  ])('the address of %s is %s', (text, address) => {
    expect(parsePaymentRequest(text).address).toBe(address);
  });
});

describe('web links', () => {
  test.each<Case>([
    [
      `https://${zanoPayLinkDomain.toUpperCase()}/pay?amount=&asset=ZANO&asset_id=${zanoAssetId}&to=Zx1`,
      { coin: CoinType.zano, address: 'Zx1', assetId: zanoAssetId },
    ],
    [`http://www.${zanoPayLinkDomain}?to=Zx1#top`, { coin: CoinType.zano, address: 'Zx1' }],
    // What it counts, and on which network, only that page knows.
    [`https://not${zanoPayLinkDomain}/?address=Zx1&amount=2`, { address: 'Zx1' }],
    ['https://example.com/?address=3P14&amount=2&coin=LTC', { problem: 'unknownNetwork' }],
    ['https://example.com/?address=0xA1&amount=2&network=polygon', { problem: 'unknownNetwork' }],
    ['https://example.com/?address=0xA1&amount=2&network=%', { problem: 'malformed' }],
    [
      `https://example.com/?address=Zx1&amount=2&asset_id=${zanoAssetId}`,
      { address: 'Zx1', amount: '2', assetId: zanoAssetId },
    ],
    [`https://${zanoPayLinkDomain}@example.com/?address=Zx1`, { address: 'Zx1' }],
    [`https://${zanoPayLinkDomain}/pay?amount=5`, {}],
    [`https://${zanoPayLinkDomain}/pay?action=escrow&to=Zx1`, {}],
    ['https://?to=Zx1', {}],
    [`https://${zanoPayLinkDomain}/pay?to=Zx1&amount=5%`, {}],
  ])('%s', expectRequest);
});

describe('Ethereum links', () => {
  const coin = CoinType.ethereum;
  // 40 hex digits, the full length that a contract needs for "transfer" to be read. With "0xA1" in
  // its place only the action is kept.
  const token = `0x${'Ab'.repeat(20)}`;
  // In lower case, however the link writes the contract, so that one token has one id.
  const assetId = `ethereum:${token.toLowerCase()}`;

  // The value 2.014e18 becomes the digits 2014 and 18 - 3 = 15 zeros, which is 2.014 ether. 1.5e0
  // would leave a fraction of a wei, so "amount" is used instead. 1e60 is beyond the largest
  // accepted exponent, 59, and 0x10 is no decimal number: both are handed on as text, so that the
  // request still asks for an amount. A chain id that can't be read becomes 0, not null, which
  // would mean that none was given. Beside "transfer", "uint256" is the amount and "value" is
  // ignored.
  test.each<Case>([
    ['ethereum:0xA1?value=2.014e18', { coin, address: '0xA1', amount: '2.014' }],
    [
      'ethereum://pay-0xA1 @137?value=1',
      { coin, address: '0xA1', chainId: 137, amount: '0.000000000000000001' },
    ],
    ['ethereum:0xA1@abc', { coin, address: '0xA1', chainId: 0 }],
    ['ethereum:0xA1@0x1', { coin, address: '0xA1', chainId: 0 }],
    ['ethereum:0xA1?value=1.5e0&amount=0.3', { coin, address: '0xA1', amount: '0.3' }],
    ['ethereum:0xA1?value=1e60', { coin, address: '0xA1', atomicAmount: '1e60' }],
    ['ethereum:0xA1?value=0x10', { coin, address: '0xA1', atomicAmount: '0x10' }],
    ['ethereum:0xA1?value=', { coin, address: '0xA1' }],
    ['ETHEREUM:PAY-0XA1?VALUE=2E18&LABEL=5%', { coin, address: '0xA1', amount: '2' }],
    [
      `ethereum:${token}@1/Transfer?address=0xA1&uint256=1000000&value=7`,
      { coin, address: '0xA1', chainId: 1, atomicAmount: '1000000', assetId },
    ],
    [
      `ethereum:${token}/transfer?address=0xA1&uint256=1.5`,
      { coin, address: '0xA1', atomicAmount: '1.5', assetId },
    ],
    [`ethereum:${token}/transfer?uint256=5`, { coin, action: 'transfer' }],
    ['ethereum:0xA1/transfer?address=0xB2&uint256=5', { coin, action: 'transfer' }],
    [`ethereum:${token}@10/approve?address=0xA1&uint256=5`, { coin, chainId: 10, action: 'approve' }],
    [`ethereum:${token}/`, { coin, action: 'call' }],
  ])('%s', expectRequest);

  // An action doesn't rule out a request by itself: "send" is as good as none, "approve" is not.
  test('a call is not supported', () => {
    expect(parsePaymentRequest(`ethereum:${token}/approve`).isSupported).toBe(false);
    expect(parsePaymentRequest('zano:action=send&address=Zx1').isSupported).toBe(true);
    expect(parsePaymentRequest('ethereum:0xA1').isSupported).toBe(true);
  });
});

describe('Zcash links', () => {
  const coin = CoinType.zcash;
  const address = 'u1q';
  // Correct base64url, but no UTF-8 text has the byte F6. The case "YQ==" below fails for another
  // reason, its padding.
  const notText = '9mE'; // The bytes F6 61.

  // Amounts are normalised, ".5" to "0.5", and an amount of zero counts as none. The limits are 8
  // decimals and 21000000 coins: exactly that many pass, and 0.00000001 more is refused. A
  // repeated name is malformed even if it differs only in case and has the same value, and so is a
  // broken escape in a label. A transparent address can't come with a memo, not even an empty one.
  test.each<Case>([
    ['zcash:u1q?amount=.5&label=a+b', { coin, address, amount: '0.5' }],
    ['zcash:?ADDRESS=U1Q&amount=0021000000.00000000', { coin, address, amount: '21000000' }],
    ['zcash:u1q?amount=0.00&memo=', { coin, address }],
    ['zcash:U1q?amount=', { coin, address: 'U1q' }],
    [`zcash:u1q?memo=${encodeZip321Memo('Grüße + 1')}`, { coin, address, memo: 'Grüße + 1' }],
    ['zcash:?amount=5', { coin }],
    ['zcash:u1q?amount=1&address.1=u1p&amount.1=2', { coin, problem: 'multipleRecipients' }],
    ['zcash:u1q?Req-lock=1', { coin, problem: 'unsupportedRequirement' }],
    ['zcash:u1q?address=u1p', { coin, problem: 'malformed' }],
    ['zcash:u1q?amount=1&Amount=1', { coin, problem: 'malformed' }],
    ['zcash:u1q?amount=1&label=%FF', { coin, problem: 'malformed' }],
    ['zcash:u1q?amount=1.123456789', { coin, problem: 'invalidAmount' }],
    ['zcash:u1q?amount=21000000.00000001', { coin, problem: 'invalidAmount' }],
    ['zcash:u1q?amount=+1', { coin, problem: 'invalidAmount' }],
    ['zcash:u1q?amount=1.', { coin, problem: 'invalidAmount' }],
    ['zcash:u1q?amount=1e2', { coin, problem: 'invalidAmount' }],
    ['zcash:t1abc?memo=', { coin, problem: 'memoNotAllowed' }],
    [`zcash:u1q?memo=${notText}`, { coin, problem: 'invalidMemo' }],
    ['zcash:u1q?memo=YQ==', { coin, problem: 'invalidMemo' }],
  ])('%s', expectRequest);
});

describe('Solana links', () => {
  const coin = CoinType.solana;
  const address = 'payee';
  const key = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
  // As many characters as `key`, so a check of the length alone would let it through.
  const tooLong = 'z'.repeat(44); // 33 bytes
  // Expected as soon as a link without a token has an amount, a memo or a reference. A bare
  // address gets no asset, and a zero amount with an empty memo counts as bare.
  const native = { coin, address, assetId: 'solana:native' };

  // Ten decimals are too many for SOL, which has nine, but fine for a token, where 19 are refused.
  // Unlike in Zcash links, ".5" is no amount here, and an empty one is an error. "+" in a memo is
  // a blank, and "%2B" is a plus. A web address in place of the payee is refused, escaped or not.
  test.each<Case>([
    ['solana:payee', { coin, address }],
    ['solana:payee?amount=0010.500&label=Shop', { ...native, amount: '10.5' }],
    ['solana:payee?amount=100', { ...native, amount: '100' }],
    ['solana:payee?amount=0.0&memo=', { coin, address }],
    ['solana:payee?memo=Order+17%2B', { ...native, memo: 'Order 17+' }],
    [`solana:payee?reference=${key}&reference=${key}`, { ...native, references: [key, key] }],
    [
      `solana:payee?amount=0.0123456789&spl-token=${key}`,
      { coin, address, amount: '0.0123456789', assetId: `solana:${key}` },
    ],
    ['solana:?amount=1', { coin }],
    ['solana:payee?amount=0.0123456789', { coin, problem: 'invalidAmount' }],
    [`solana:payee?amount=0.${'1'.repeat(19)}&spl-token=${key}`, { coin, problem: 'invalidAmount' }],
    ['solana:payee?amount=%201', { coin, problem: 'invalidAmount' }],
    ['solana:payee?amount=.5', { coin, problem: 'invalidAmount' }],
    ['solana:payee?amount=1.', { coin, problem: 'invalidAmount' }],
    ['solana:payee?amount=', { coin, problem: 'invalidAmount' }],
    ['solana:payee?amount=1&amount=2', { coin, problem: 'malformed' }],
    [`solana:payee?spl-token=${tooLong}`, { coin, problem: 'malformed' }],
    [`solana:payee?reference=${key}+`, { coin, problem: 'malformed' }],
    ['solana:payee?label=%', { coin, problem: 'malformed' }],
    ['solana:https://example.com/pay?amount=1', { coin, problem: 'unsupportedRequirement' }],
    ['solana:https%3A%2F%2Fexample.com', { coin, problem: 'unsupportedRequirement' }],
  ])('%s', expectRequest);

  test('a payment signs nobody in', () => {
    // The wording of a Sign-In With Solana message. It is far below 256 bytes, so its length can't
    // be what gets it refused.
    const memo = `bank.example wants you to sign in with your Solana account:\n${key}\n\nNonce: 1`;
    expectRequest(`solana:payee?memo=${encodeURIComponent(memo)}`, { coin, problem: 'invalidMemo' });
  });

  test('a memo has at most 256 bytes', () => {
    // "é" takes two bytes in UTF-8, so these 128 characters are exactly 256 bytes and one more
    // letter makes 257. A limit on characters would let both pass. In the link they take 768
    // characters, so the limit applies to the decoded memo.
    const memo = 'é'.repeat(128);
    expectRequest(`solana:payee?memo=${encodeURIComponent(memo)}`, { ...native, memo });
    expectRequest(`solana:payee?memo=${encodeURIComponent(memo)}a`, { coin, problem: 'invalidMemo' });
  });

  test('there are at most 8 references', () => {
    // The same key each time: repeated references are counted, not merged, or the ninth below
    // would pass.
    const references = Array.from({ length: 8 }, () => key);
    const link = `solana:payee?reference=${references.join('&reference=')}`;
    expectRequest(link, { ...native, references });
    expectRequest(`${link}&reference=${key}`, { coin, problem: 'unsupportedRequirement' });
  });
});

test('a printed request does not show its memo', () => {
  const request = parsePaymentRequest(`zcash:u1q?amount=1&memo=${encodeZip321Memo('rent')}`);
  // Only the length of the decoded memo is shown, 4 for "rent", and references appear as a count.
  // That keeps the text of a memo out of any log that prints a request.
  expect(`${request}`).toBe(
    'PaymentRequest(address: u1q, amount: 1, atomicAmount: null, assetId: null, assetTicker: null, ' +
      'coin: CoinType.zcash, chainId: null, action: null, memo: <4 chars>, references: 0, problem: null)',
  );
});
