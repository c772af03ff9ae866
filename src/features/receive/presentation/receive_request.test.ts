/*
 * Checks how typed input turns into a QR code, a link and a caption, and how an amount moves
 * between the asset and dollars. The states come from a shared sample in which a test sets the
 * price. Several links are read back with parsePaymentRequest, so what counts there is what a
 * payer's side would understand.
 */
import { describe, expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { sampleReceiveState } from '../testing/sample_receive_state';
import { describeRequest, emptyRequest, type RequestInput, withUnit } from './receive_request';

const { zano, zcash, tron } = CoinType;

/** A state whose asset costs this much. */
function stateOf(coin: CoinType, price: number | null) {
  const state = sampleReceiveState(coin);
  // A null price leaves the map empty, which the state reports as having no price.
  return state.copyWith({ usdPrices: new Map(price === null ? [] : [[state.asset.id, price]]) });
}
const typed = (amount: string, changes: Partial<RequestInput> = {}) => ({
  ...emptyRequest,
  amount,
  ...changes,
});

// With a price, 12 dollars at 4 make 3 ZEC; without one, the typed number counts as ZEC even when
// dollars are chosen. Digits past the eighth decimal are cut and not rounded, so 1.123456789 ends
// in 678 and 0.000000001 leaves nothing to ask for. The 400 nines are too large for a number and
// give no amount.
test.each([
  { input: typed('12', { isInDollars: true }), price: 4, equivalent: '≈ 3 ZEC', asked: '3' },
  { input: typed('2'), price: 1.5, equivalent: '≈ $3.00', asked: '2' },
  { input: typed('2', { isInDollars: true }), price: null, equivalent: null, asked: '2' },
  { input: typed('2'), price: null, equivalent: null, asked: '2' },
  { input: typed('0.00'), price: 4, equivalent: null, asked: null },
  { input: typed('.', { isInDollars: true }), price: 4, equivalent: null, asked: null },
  // The caption says just what the code asks for.
  { input: typed('.5'), price: null, equivalent: null, asked: '0.5' },
  { input: typed('5.'), price: null, equivalent: null, asked: '5' },
  { input: typed('1.123456789'), price: null, equivalent: null, asked: '1.12345678' },
  { input: typed('0.000000001'), price: null, equivalent: null, asked: null },
  { input: typed('9'.repeat(400), { isInDollars: true }), price: 1e-9, equivalent: null, asked: null },
])('$input at a price of $price', ({ input, price, equivalent, asked }) => {
  const request = describeRequest(stateOf(zcash, price), 'u1abc', input);
  expect(request.amountEquivalent).toBe(equivalent);
  // A null passes through the && here and in the link check below, so those rows expect no caption
  // and no link.
  expect(request.scanCaption).toBe(asked && `Scan to pay ${asked} ZEC`);
  expect(parsePaymentRequest(request.qrData).amount).toBe(asked);
  expect(request.paymentLink).toBe(asked && request.qrData);
});

test('a memo alone is a request, but not to a transparent address', () => {
  const state = stateOf(zcash, null);
  const input = typed('', { memo: ' rent ' });
  expect(parsePaymentRequest(describeRequest(state, 'u1abc', input).qrData).memo).toBe('rent');
  // A transparent address takes no memo, and with no amount either, only the address is left.
  const transparent = state.copyWith({ addressKind: 'transparent' });
  expect(describeRequest(transparent, 't1abc', input)).toMatchObject({ qrData: 't1abc', paymentLink: null });
});

test('a code for Zano wallets, a web link for people', () => {
  // The last zero of "7.50" survives, because an amount typed in the asset's unit is handled as
  // text and not turned into a number.
  const { qrData, paymentLink } = describeRequest(stateOf(zano, null), 'Zx1', typed('7.50'));
  expect([qrData, paymentLink]).toEqual([
    expect.stringMatching(/^zano:.*&amount=7\.50$/),
    expect.stringMatching(/^https:.*\?amount=7\.50&/),
  ]);
});

test('TRON has only its address', () => {
  // Both an amount and a memo are given, so only the asset can be the reason that no request is
  // built.
  const request = describeRequest(stateOf(tron, 1), 'T1', typed('5', { memo: 'rent' }));
  expect(request).toMatchObject({ qrData: 'T1', paymentLink: null });
});

describe('another unit', () => {
  const state = stateOf(zcash, 4);
  const dollars = (amount: string) => typed(amount, { isInDollars: true });

  // At a price of 4, 3.075 becomes 12.30 with the two decimals of dollars, and 1 dollar becomes
  // 0.25. An empty text or a lone "." holds no number, so only the unit changes.
  test.each([
    { from: typed('3.075'), to: dollars('12.30') },
    { from: dollars('12'), to: typed('3') },
    { from: dollars('1'), to: typed('0.25') },
    { from: typed(''), to: dollars('') },
    { from: typed('.'), to: dollars('.') },
  ])('$from becomes $to', ({ from, to }) => {
    expect(withUnit(state, from, to.isInDollars)).toEqual(to);
    // Asking for the unit that is already set returns the same input, with no rounding by way of
    // the price.
    expect(withUnit(state, from, from.isInDollars)).toEqual(from);
  });

  test('without a price the number stays', () => {
    const asset = nativeAsset(zcash);
    // The dollar token has a price even with an empty map, so the test picks the native asset.
    expect(withUnit(state.copyWith({ asset, usdPrices: new Map() }), typed('3'), true)).toEqual(dollars('3'));
  });
});
