/*
 * Pins down which texts private pay accepts and which reason it gives for the rest. A text runs
 * through parsePaymentRequest and then resolvePrivatePayTarget, so the tables hold the link parser
 * and the resolver to one joint result. The first table lists payees with their payout and amount,
 * the second lists refusals with the network or token they name. The last test types a Bitcoin
 * address character by character, to show that a half-typed one is not yet taken for a payee.
 */
import { expect, test } from 'vitest';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { isPrivatePayRequest, privatePayNetworkOf } from './handoff';
import { PrivatePayTarget } from './private_pay_resolution';
import { resolvePrivatePayTarget } from './resolve_private_pay_target';

const { bitcoin, bitcoinCash, ethereum, solana, tron, zano, zcash } = sampleAddresses;
const monero =
  '4AkzRFomd9GXQ2XafMgimVRNHdYiEjZmW1YX812RZzF6X28xSg255VSMLABKAjEyx3MrzBRiTBUW99ro31X6b8yMLJg876r';
const usdc = '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48';
const usdt = '0xdac17f958d2ee523a2206206994597c13d831ec7';
const dai = '0x6b175474e89094c44da98b954eedeac495271d0f';
/**
 * Used below both with and without its chain id: the contract alone is enough for the refusal to
 * name Base.
 */
const usdcOnBase = '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913';
const pyusd = '0x6c3ea9036406852006290770bedfcaba0e23a0e8';
const pays = (token: string, units: string, chain = '') =>
  `ethereum:${token}${chain}/transfer?address=${ethereum}&uint256=${units}`;

// Amounts are in the payout's smallest units: 5 USDT is 5_000_000n. A null payout means that the
// address alone doesn't settle the coin, and an amount of 0 counts as none. The DAI row asks for
// one unit above 10^18 and gets 10^10 more, so a remainder is rounded up and the payee never gets
// less than was asked.
test.each<[text: string, payout: string | null, amount: bigint | null]>([
  [ethereum, null, null],
  [ethereum.toLowerCase(), null, null],
  [tron, 'USDT:TRX', null],
  [bitcoin, 'BTC:BTC', null],
  [bitcoin.toUpperCase(), 'BTC:BTC', null],
  [monero, 'XMR:XMR', null],
  [zcash, 'ZEC:ZEC', null],
  [`bitcoin:${bitcoin}?amount=0.001`, 'BTC:BTC', 100_000n],
  [`bitcoin:${bitcoin}?amount=0`, 'BTC:BTC', null],
  [`monero:${monero}?tx_amount=0.1`, 'XMR:XMR', 100_000_000_000n],
  [`ethereum:${ethereum}@1`, null, null],
  [`ethereum:${ethereum}?value=1e18`, 'ETH:ETH', 10n ** 18n],
  [pays(usdc, '1500000'), 'USDC:ETH', 1_500_000n],
  [pays(dai, `${10n ** 18n + 1n}`, '@1'), 'DAI:ETH', 10n ** 18n + 10n ** 10n],
  [`ethereum:${ethereum}?amount=5&token=USDT`, 'USDT:ETH', 5_000_000n],
  [`ethereum:${ethereum}?contractAddress=${usdt}&value=5e6`, 'USDT:ETH', 5_000_000n],
  [`tron:${tron}?amount=5&token=USDT`, 'USDT:TRX', 5_000_000n],
])('%s is paid', (text, payout, amount) => {
  const request = parsePaymentRequest(text);
  const target = resolvePrivatePayTarget(request);
  expect(target).toBeInstanceOf(PrivatePayTarget);
  // A null payout stays null here, so those rows also prove that no coin was chosen for the user.
  expect(target).toMatchObject({ payout: payout && { key: payout }, amount });
  // The check that hands a request over has to agree with the resolver, or a payable request would
  // never get here.
  expect(isPrivatePayRequest(request)).toBe(true);
});

// The last two columns are the network and token that the refusal names. Changing the case of one
// letter breaks an Ethereum checksum and is refused, while the same address all in lowercase
// carries no checksum and is paid above.
test.each<[text: string, reason: string, named?: string, token?: string]>([
  ['', 'notPaymentCode'],
  ['hello', 'notPaymentCode'],
  ['wc:8a5e5bdc@2?relay-protocol=irn', 'notPaymentCode'],
  // Both have the form of an address that could be paid, on another chain.
  ['litecoin:3P14159f73E4gFr7JterCCQh9QjiTjiZrG', 'notPaymentCode'],
  [`bnb:${ethereum}`, 'notPaymentCode'],
  ['@alice', 'zanoAddress'],
  [zano, 'zanoAddress'],
  [`zano:${zano}?amount=5`, 'zanoAddress'],
  [ethereum.replace('E', 'e'), 'invalidAddress', 'Ethereum'],
  [`bitcoin:${bitcoin.slice(0, -1)}q`, 'invalidAddress', 'Bitcoin'],
  [`tron:${tron.slice(0, -1)}9`, 'invalidAddress', 'TRON'],
  [`ethereum:${ethereum}@8453`, 'wrongNetwork', 'Base'],
  [`ethereum:${ethereum}@999`, 'wrongNetwork'],
  [pays(usdcOnBase, '1', '@8453'), 'wrongNetwork', 'Base', 'USDC'],
  [pays(usdcOnBase, '1'), 'wrongNetwork', 'Base', 'USDC'],
  [pays(pyusd, '1', '@1'), 'unsupportedToken', undefined, 'PYUSD'],
  [pays(ethereum.toLowerCase(), '1'), 'unsupportedToken'],
  [`ethereum:${ethereum}?amount=5&token=SHIB`, 'unsupportedToken'],
  [`tron:${tron}?amount=5`, 'trxAsked'],
  [`tron:${tron}?amount=5&token=USDC`, 'unsupportedToken'],
  [bitcoinCash, 'unsupportedNetwork', 'Bitcoin Cash'],
  [`solana:${solana}`, 'unsupportedNetwork', 'Solana'],
  [`zcash:${zcash}?memo=aGk`, 'unsupportedRequest'],
  [`bitcoin:${bitcoin}?amount=many`, 'unsupportedRequest'],
  [`bitcoin:${bitcoin}?amount=5&asset=USDT`, 'unsupportedRequest'],
  // What it asks for can't be read, and nothing that was typed before may be paid in its place.
  [pays(usdc, '1.5'), 'unsupportedRequest'],
  [`ethereum:${ethereum}/approve`, 'unsupportedRequest'],
])('%s is refused', (text, reason, network = undefined, token = undefined) => {
  // A column left out is expected as null, so a refusal that names a network or token unasked
  // fails too.
  expect(resolvePrivatePayTarget(parsePaymentRequest(text))).toMatchObject({
    reason,
    network: network ?? null,
    token: token ?? null,
  });
});

test('a typed text is somebody on another chain only when its last character is there', () => {
  // Holds one answer for each prefix, from the first character up to the whole address.
  const networks = Array.from(bitcoin, (_, end) => privatePayNetworkOf(bitcoin.slice(0, end + 1)));
  // One hit in all, and the next line shows that it is the last: no shorter prefix may pass for an
  // address.
  expect(networks.filter(Boolean)).toHaveLength(1);
  expect(networks.at(-1)?.name).toBe('bitcoin');
  expect([zano, '@alice', ' '].map(privatePayNetworkOf)).toEqual([null, null, null]);
});
