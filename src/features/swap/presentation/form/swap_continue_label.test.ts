/*
 * Checks which text the form's button shows for a given state. Each row of the table alters a
 * sample state that could otherwise go on to the review, and names the expected label. Several
 * rows have two things wrong at once and thereby fix which of them is told first. The last test
 * covers an amount that hasn't reached the state yet.
 */
import { expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SyncingSyncStatus } from '#/core/wallet/sync_status';
import { sampleQuote, sampleSwapState } from '../../testing/sample_swap_state';
import type { UnifiedSwapFields } from '../unified_swap_fields';
import { swapContinueLabel } from './swap_continue_label';

const { ethereum, zano } = CoinType;
/**
 * An unknown key falls back to Zano's default asset, so a mistyped one doesn't fail here but shows
 * up as a wrong label.
 */
const known = (key: string) => CuratedSwapAssets.byKey(key) ?? CuratedSwapAssets.defaultFor(zano);
const eth = 10n ** 18n;
const noAddress = { destinationAddress: '', destinationAddressOk: null };
/**
 * One whole BTC, at 8 decimals.
 */
const refund = { from: known('BTC:BTC'), to: known('ETH:ETH'), quotedAmount: 10n ** 8n };
const wantsRefund = [sampleQuote.copyWith({ requiresRefundAddress: true })];

// Rows without a coin run with Ethereum. The order shows where two reasons meet: a missing fee
// goes before an empty amount, and a minimum before a missing address. A refused quote whose
// limits do include the amount counts as no quote.
test.each<[label: string, changes: Partial<UnifiedSwapFields>, coin?: CoinType]>([
  ['Review swap', {}],
  ['Review swap', { syncStatus: new SyncingSyncStatus({ current: 1, target: 2 }), amountText: '' }],
  [
    'Add ZANO for the fee',
    { amountText: '', from: known('TDUSD:ZANO'), totalBalances: new Map([[nativeAsset(zano).id, 1n]]) },
    zano,
  ],
  ['Getting quotes…', { quoting: true }],
  ['Enter an amount', { amountText: '' }],
  ['Enter an amount', { amountText: '0.0', quotes: [] }],
  ['Not enough ETH', { amountText: '11', quotedAmount: 11n * eth, quotes: [] }],
  ['No quotes for this amount', { quotes: [] }],
  ['Below the minimum', { quotes: [sampleQuote.copyWith({ min: 2n * eth })], ...noAddress }],
  ['Above the maximum', { quotes: [sampleQuote.copyWith({ max: 1n })] }],
  // Providers refuse what is outside of their limits, and name them.
  ['Below the minimum', { quotes: [sampleQuote.copyWith({ ok: false, min: 2n * eth, max: 9n * eth })] }],
  ['No quotes for this amount', { quotes: [sampleQuote.copyWith({ ok: false, min: 1n, max: 9n * eth })] }],
  ['Add the BTC address', noAddress],
  ['Check the address', { destinationAddressOk: false }],
  ['Add a refund address', { ...refund, quotes: wantsRefund }],
  ['Check the refund address', { ...refund, refundAddress: 'x', refundAddressOk: false }],
])('%#: %s', (label, changes, coin = ethereum) => {
  expect(swapContinueLabel(sampleSwapState(coin, changes), false)).toBe(label);
});

test('what has just been typed is being asked for', () => {
  // The same empty amount gives 'Enter an amount' in the table; only the pending flag makes the
  // difference.
  expect(swapContinueLabel(sampleSwapState(ethereum, { amountText: '' }), true)).toBe('Getting quotes…');
  const fromOutside = { ...refund, amountText: '1', refundAddress: 'x', refundAddressOk: true };
  const state = sampleSwapState(ethereum, fromOutside);
  // Makes sure that nothing else is missing, so that the two labels below differ by the pending
  // flag alone.
  expect(state.canConfirm).toBe(true);
  expect([true, false].map((isPending) => swapContinueLabel(state, isPending))).toEqual([
    'Getting quotes…',
    'Review swap',
  ]);
});
