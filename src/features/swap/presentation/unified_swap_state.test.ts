/*
 * Checks the rules of the swap screen's state as plain values, without rendering anything. Each
 * case starts from a sample state, changes a few fields and reads the getters derived from them:
 * whether the user may confirm, what can be spent, what typed dollars come to, how the deposit fee
 * is judged and when a network is named. Many cases sit one atomic unit to either side of a limit,
 * so a comparison that turns strict or loose by mistake fails here.
 */
import { expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { ConnectingSyncStatus } from '#/core/wallet/sync_status';
import { sampleQuote, sampleSwapState } from '../testing/sample_swap_state';
import type { UnifiedSwapFields } from './unified_swap_fields';

const { ethereum, monero, tron, zano } = CoinType;
/**
 * 1 ETH in atomic units, which is also what the sample state pays: limits one unit above or below
 * it must refuse.
 */
const oneEther = 10n ** 18n;
/**
 * Only the beginning matters: a transparent Zcash address doesn't start like this.
 */
const shielded = `zs1${'a'.repeat(75)}`;
/**
 * The rules for Zcash addresses go by the provider's id, so the id is all that changes.
 */
const moonPay = sampleQuote.copyWith({ provider: 'moonpay' });

/** What keeps the user from confirming, one at a time. */
test.each<[string, Partial<UnifiedSwapFields>]>([
  ['the wallet hasn’t looked yet', { syncStatus: ConnectingSyncStatus.instance }],
  ['newer quotes are on their way', { quoting: true }],
  ['the quotes are for another amount', { quotedAmount: oneEther - 1n }],
  ['there is no amount', { amountText: ' ', quotedAmount: null }],
  ['the amount is none', { amountText: 'one', quotedAmount: null }],
  ['nobody swaps it', { quotes: [sampleQuote.copyWith({ ok: false })] }],
  ['it is too little for the provider', { quotes: [sampleQuote.copyWith({ min: oneEther + 1n })] }],
  ['it is too much for the provider', { quotes: [sampleQuote.copyWith({ max: oneEther - 1n })] }],
  ['there is less', { unlockedBalances: new Map([[nativeAsset(ethereum).id, oneEther - 1n]]) }],
  ['nobody is named to be paid', { destinationAddress: ' ' }],
  ['the address is wrong', { destinationAddressOk: false }],
  [
    'the provider pays no shielded address',
    { to: knownAsset('ZEC:ZEC'), quotes: [moonPay], destinationAddress: shielded },
  ],
  ['the memo is missing', { to: knownAsset('BTC:BTC').copyWith({ memoRequired: true }) }],
])('%s', (_, changes) => {
  const state = sampleSwapState(ethereum);
  // The unchanged state has to be confirmable, or a case could pass for a reason other than its
  // own change.
  expect([state.canConfirm, state.copyWith(changes).canConfirm]).toEqual([true, false]);
});

// Taken literally, a maximum of 0 would refuse every amount. payLimits drops zeros before it looks
// for the smallest and the largest.
test('limits of zero are none', () => {
  const quotes = [sampleQuote.copyWith({ min: 0n, max: 0n })];
  expect(sampleSwapState(ethereum, { quotes }).canConfirm).toBe(true);
});

// An empty refund address is fine until the provider asks for one.
test.each([
  ['', null, true],
  ['', true, false],
  ['bc1q', true, true],
])('who pays from outside: refund address “%s”', (refundAddress, requiresRefundAddress, canConfirm) => {
  const quotes = [sampleQuote.copyWith({ requiresRefundAddress: requiresRefundAddress === true })];
  // The amount text stays as it was, but bitcoin has 8 decimals: 1 is now 100,000,000 units, and
  // the quoted amount must follow or the quotes count as outdated.
  const sides = { from: knownAsset('BTC:BTC'), to: knownAsset('ETH:ETH'), quotedAmount: 100_000_000n };
  // The destination may be empty, because the coins go into this wallet.
  const state = sampleSwapState(ethereum, { ...sides, quotes, refundAddress, destinationAddress: '' });
  expect(state.canConfirm).toBe(canConfirm);
});

// The reserve for the fee is 10,000,000,000 units. Exactly that much is enough, one unit less is
// not.
test.each([
  [9_999_999_999n, true],
  [10_000_000_000n, false],
])('a token is swapped with %s of ZANO', (total, isLacking) => {
  const sides = { from: knownAsset('TDUSD:ZANO'), totalBalances: new Map([[nativeAsset(zano).id, total]]) };
  expect(sampleSwapState(zano, sides).lacksNativeForFee).toBe(isLacking);
  // With a wallet of another coin the question doesn't arise, whatever the balances say.
  expect(sampleSwapState(monero, sides).lacksNativeForFee).toBe(false);
});

// The same reserve is taken off the unlocked balance. 5,000,000,000 would leave less than nothing
// and gives 0; 10,000,000,001 leaves 1.
test.each([
  [5_000_000_000n, 0n],
  [10_000_000_001n, 1n],
])('of %s ZANO %s can be swapped', (balance, maximum) => {
  const unlockedBalances = new Map([[nativeAsset(zano).id, balance]]);
  expect(sampleSwapState(zano, { unlockedBalances }).maxSpendableAtomic).toBe(maximum);
});

// $1,000.50 at $1,000 for a whole ETH is 1.0005 ETH. A negative amount, a word and a missing price
// give null instead of an error.
test.each([
  ['1,000.5', 1_000, 1_000_500_000_000_000_000n],
  ['-5', 1_000, null],
  ['five', 1_000, null],
  ['5', null, null],
])('“%s” dollars at %s', (amountText, price, atomic) => {
  // Without a price the map stays empty, which is how the state sees an unknown price.
  const usdPrices = new Map(price === null ? [] : [[nativeAsset(ethereum).id, price]]);
  const state = sampleSwapState(ethereum, { amountDenomination: 'fiat', amountText, usdPrices });
  expect(state.typedAtomic).toBe(atomic);
});

// With both prices at $1 and 125 USDT to pay, a fee counts as high from 12.5 TRX on, a tenth. The
// share is taken from the exact fee and the figure is rounded up to one decimal, so 12,499,999
// units read "12.5 TRX" and still aren't high.
test.each([
  [13_450_000n, '13.5 TRX', true],
  [12_500_000n, '12.5 TRX', true],
  [12_499_999n, '12.5 TRX', false],
  [1n, '0.1 TRX', false],
  [0n, null, false],
])('a deposit that costs %s', (depositFee, figure, isHigh) => {
  const quotes = [sampleQuote.copyWith({ depositFee })];
  const from = knownAsset('USDT:TRX');
  const usdPrices = new Map([nativeAsset(tron), VerifiedAssets.usdtOnTron].map(({ id }) => [id, 1]));
  const state = sampleSwapState(tron, { from, quotes, usdPrices, amountText: '125' });
  expect([state.depositFeeFigure, state.depositFeeIsHigh]).toEqual([figure, isHigh]);
});

test('a network is named where the ticker alone could be another asset', () => {
  const state = sampleSwapState();
  // BTC and XMR have the name of their own network and are settled before any search. PAXG has a
  // single key among the known assets, USDT several.
  const named = ['USDT:ETH', 'BTC:BTC', 'XMR:XMR', 'PAXG:ETH'].map((key) =>
    state.namesNetwork(knownAsset(key)),
  );
  expect(named).toEqual([true, false, false, false]);
  // The catalogue counts as well as the curated assets: the same ticker under a second key is
  // enough.
  const namesake = knownAsset('PAXG:ETH').copyWith({ network: 'BSC' });
  expect(state.copyWith({ catalogue: [namesake] }).namesNetwork(knownAsset('PAXG:ETH'))).toBe(true);
});
