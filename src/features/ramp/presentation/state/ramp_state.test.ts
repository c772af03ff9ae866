/*
 * Checks what a ramp state works out from its fields: the assets on offer, the reason why there
 * are none, the limits and faults of an amount, and the order that the banner speaks of. No bloc,
 * store or timer takes part; a state is made from samples, changed where needed and read at once.
 * `limited` supplies a config whose limits have more digits than an amount may have, so that the
 * rounding shows.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkFailure } from '#/core/error/failures';
import { Decimal } from '../../domain/decimal';
import { RampUnavailableFailure } from '../../domain/ramp_failures';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import { sampleRampConfig, sampleRampOrder, sampleRampState } from '../../testing/sample_ramp';
import type { RampFields } from './ramp_fields';

const { bitcoin, ethereum, solana, tron } = CoinType;
const decimal = (text: string) => Decimal.read(text) ?? new Decimal({ text });

/**
 * The config knows `code` alone. In both pairs the least comes first, and a null `precision` means
 * that MoonPay names no number of digits.
 */
function limited(
  code: string,
  { buy = ['20.5', '3000.9'], sell = ['0.0001234', '1.9999999'], precision = null as number | null },
) {
  const [minFiat = '', maxFiat = ''] = buy;
  const [min = '', max = ''] = sell;
  const limits = {
    buy: { minFiat: decimal(minFiat), maxFiat: decimal(maxFiat) },
    sell: { min: decimal(min), max: decimal(max), precision },
  };
  return sampleRampConfig({ assets: new Map([[code, limits]]) });
}

test('offers what wallet and MoonPay both know, first of all what was picked', () => {
  const state = sampleRampState(ethereum);
  const [eth, usdt] = state.offeredAssets;
  expect(state.offeredAssets.map(({ ticker }) => ticker)).toEqual(['ETH', 'USDT', 'USDC']);
  expect(state.copyWith({ selectedAssetId: usdt?.id }).code).toBe('usdt');
  // An id that isn't on offer falls back to the first asset and doesn't leave the form without
  // one.
  expect(state.copyWith({ selectedAssetId: 'zano' }).selected).toEqual(eth);
  // USDC can only be bought here, so it is chosen without being picked, and the same config has
  // nothing left once the flow is a sale.
  const buyOnly = new Map([['usdc', { buy: { minFiat: decimal('1'), maxFiat: decimal('2') }, sell: null }]]);
  const narrow = state.copyWith({ config: sampleRampConfig({ assets: buyOnly }) });
  expect([narrow.selected?.ticker, narrow.copyWith({ flow: 'sell' }).unavailable]).toEqual([
    'USDC',
    'noAssets',
  ]);
});

// Two rows show what goes first: in `test mode` buying is forbidden as well, yet the sandbox is
// the reason given, and a ban on selling gives none, as the state is that of a purchase.
test.each<[string, CoinType, Partial<RampFields>, unknown]>([
  ['no service', bitcoin, { loadFailure: new RampUnavailableFailure('off'), config: null }, 'notConfigured'],
  ['no network', bitcoin, { loadFailure: new NetworkFailure('off'), config: null }, null],
  [
    'test mode',
    bitcoin,
    { config: sampleRampConfig({ environment: 'sandbox', buyAllowed: false }) },
    'sandboxNeedsTestnet',
  ],
  ['no buying here', bitcoin, { config: sampleRampConfig({ buyAllowed: false }) }, 'regionBlocked'],
  ['selling alone forbidden', bitcoin, { config: sampleRampConfig({ sellAllowed: false }) }, null],
  ['another coin', solana, {}, 'noAssets'],
])('%s: %s', (_, coin, changes, reason) => {
  const state = sampleRampState(tron).copyWith({ coin, ...changes });
  expect(state.unavailable).toBe(reason);
  // Ties the reason to the list: where one is given, nothing may be on offer. `notConfigured` is
  // left out of this check.
  expect(reason === null || state.offeredAssets.length === 0 || reason === 'notConfigured').toBe(true);
});

// Limits in money are rounded inwards to whole numbers, 20.5 up to 21 and 3000.9 down to 3000. So
// 20.9 is too little although it is above 20.5. `0.` counts as empty.
test.each([
  ['20.9', 'belowMin'],
  ['21', null],
  ['3000', null],
  ['3000.5', 'aboveMax'],
  ['', 'empty'],
  ['0.', 'empty'],
])('whoever pays %s from 20.50 to 3000.90: %s', (amountText, issue) => {
  const state = sampleRampState(bitcoin, { amountText, config: limited('btc', {}) });
  expect([state.amountIssue, state.canContinue]).toEqual([issue, issue === null]);
  expect([`${state.minAmount}`, `${state.maxAmount}`]).toEqual(['21', '3000']);
});

// The least is rounded up and the most cut off, so both stay within MoonPay's limits: with five
// digits 0.0001234 becomes 0.00013 and 1.9999999 becomes 1.99999. A precision of 99 is held to
// bitcoin's eight digits, and with 0 both ends meet at 1.
test.each<[CoinType, string, number | null, number, string, string]>([
  [bitcoin, 'btc', null, 5, '0.00013', '1.99999'],
  [bitcoin, 'btc', 99, 8, '0.0001234', '1.9999999'],
  [ethereum, 'eth', null, 6, '0.000124', '1.999999'],
  [ethereum, 'usdt', null, 2, '0.01', '1.99'],
  [tron, 'trx', 0, 0, '1', '1'],
])(
  'a sale of %s (%s, precision %s) has %i digits, from %s to %s',
  (coin, code, precision, digits, least, most) => {
    const state = sampleRampState(coin, { flow: 'sell', config: limited(code, { precision }) });
    expect([state.amountDecimals, `${state.minAmount}`, `${state.maxAmount}`]).toEqual([digits, least, most]);
  },
);

// The last amount is far below the balance, but its ninth decimal is finer than bitcoin's smallest
// unit, and it is reported in the same way.
test.each([
  ['1.2345', null],
  ['1.23451', 'overBalance'],
  ['0.123456789', 'overBalance'],
])('a sale of %s bitcoins from a wallet with 1.2345: %s', (amountText, issue) => {
  expect(sampleRampState(bitcoin, { flow: 'sell', amountText }).amountIssue).toBe(issue);
});

const order = (id: string, changes: Partial<RampOrderRecord>) =>
  sampleRampOrder(bitcoin, { externalTransactionId: id, ...changes });
const priced = order('priced', { state: 'requoteRequired' });

// An unpaid order goes before `priced` even when listed after it, and of two the first is taken;
// `paid` is passed over. Putting an order away holds only for the state it had then: `changed`
// speaks again because its state has moved on.
test.each<[string | null, RampOrderRecord[]]>([
  ['unpaid', [priced, order('paid', { depositTxId: '?' }), order('unpaid', {}), order('older', {})]],
  ['priced', [order('away', { dismissedState: 'awaitingDeposit' }), priced]],
  ['changed', [order('changed', { state: 'requoteRequired', dismissedState: 'awaitingDeposit' })]],
  [null, [order('away', { state: 'requoteRequired', dismissedState: 'requoteRequired' })]],
])('the banner speaks of "%s"', (id, orders) => {
  expect(sampleRampState(bitcoin, { orders }).bannerOrder?.externalTransactionId ?? null).toBe(id);
});
