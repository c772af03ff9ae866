// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Asset } from '#/core/assets/asset';
import type { TronFeeQuote } from '#/core/wallet/tron/tron_fee_quote';
import vectors from '../../../testing/web_app_tron.json';
import { decodeTronDappTransaction } from '../../../tron/decode_tron_dapp_transaction';
import { TronTransactionApproval } from '../../../tron/tron_requests';
import { TronTransactionView } from './tron_transaction_view';

/**
 * The transactions in the file are bound to this `now` and this `wallet`: decoding and the
 * countdown both start from them.
 */
const { host, now, wallet } = vectors;
const tokens = vectors.tokens.map((token) => new Asset({ name: token.ticker, ...token }));
/**
 * Vectors without `rows` have nothing to show and are left out. Later tests take the first one
 * left, a payment of 1.5 TRX.
 */
const honest = vectors.transactions.filter(({ rows }) => rows);
/**
 * The cast allows a quote with just the fields that the fee rows read.
 */
const free = { totalSun: 0n, activationFeeSun: 0n, ceilingSun: null, isFree: true } as TronFeeQuote;

beforeEach(() => {
  vi.useFakeTimers({ now });
});
afterEach(() => {
  // Unmounts while the fake clock is still in place, so that timers are cleared on the clock that
  // set them.
  cleanup();
  vi.useRealTimers();
});

/**
 * Goes the way of a real request: decodes the page's transaction, wraps it in an approval with a
 * quote and a clock, and renders it. The returned functions read the DOM anew at each call, so
 * they also see what clicks and passing time have changed.
 */
function show(transaction: unknown, quote = free, earlier: 'open' | null = null) {
  const decoded = decodeTronDappTransaction(transaction, { now, tokens, wallet });
  const request = new TronTransactionApproval(
    { tabId: '', host, address: wallet },
    { ...decoded, quote, earlier, clock: { now: Date.now } },
  );
  const { container } = render(<TronTransactionView request={request} onAnswer={() => {}} />);
  return {
    part: (key: string) => container.querySelector<HTMLButtonElement>(`[data-key="${key}"]`),
    title: () => container.querySelector('h2')?.textContent,
    rows: () =>
      [...container.querySelectorAll('dl > div')].map((row) =>
        [...row.children].map(({ textContent }) => textContent),
      ),
  };
}

test.each(honest)('shows $what', ({ beside = [], rows = [], title, transaction, warning }) => {
  const view = show(transaction);
  expect(view.title()).toBe(title);
  // The slice ends with the fee row: one entry in `beside` and two in `rows` make four. Rows after
  // the fee, such as the total, aren't compared here.
  expect(view.rows().slice(0, rows.length + beside.length + 1)).toEqual([
    ...beside,
    ...rows,
    ['Network fee', 'Free (daily allowance)'],
  ]);
  // A missing element gives `undefined`, which is also what a vector without a warning has.
  expect(view.part('tron_tx_unlimited_warning')?.textContent).toBe(warning);
  const toggle = view.part('tron_tx_toggle_data');
  expect(toggle !== null).toBe(rows.some(([label, value]) => label === 'Data' && value !== '0 bytes'));
  if (toggle) {
    fireEvent.click(toggle);
    const data = view.part('tron_tx_data')?.textContent ?? '';
    // Has to come before the next check, since an empty string is contained in every string.
    expect(data).not.toBe('');
    expect(Reflect.get(transaction, 'raw_data_hex')).toContain(data);
  }
});

// Each quote is laid over `free`. The payment itself takes 1.5 TRX, so a fee of 1.1 makes 2.6, and
// a fee of 6.4 makes 7.9.
test.each<readonly [what: string, quote: Partial<TronFeeQuote>, rows: string[][]]>([
  ['nothing', {}, [['Total', '1.5 TRX']]],
  [
    "the recipient's account",
    { totalSun: 1_100_000n, activationFeeSun: 1_000_000n, isFree: false },
    [
      ['Network fee', "1.1 TRXIncludes 1 TRX to activate the recipient's address."],
      ['Total', '2.6 TRX'],
    ],
  ],
  [
    'a call',
    { totalSun: 6_400_000n, ceilingSun: 100_000_000n, isFree: false },
    [
      ['Network fee', '6.4 TRX'],
      ['Max fee', '100 TRX'],
      ['Total', '7.9 TRX'],
    ],
  ],
])('tells what it costs: %s', (_, quote, rows) => {
  // Other rows may stand beside the expected ones, and their order isn't checked.
  expect(show(honest[0]?.transaction, { ...free, ...quote }).rows()).toEqual(expect.arrayContaining(rows));
});

test('whoever has signed the same before reads it', () => {
  const [once, again] = ([null, 'open'] as const).map((earlier) =>
    show(honest[0]?.transaction, free, earlier).part('tron_tx_signed_before'),
  );
  expect(once).toBeNull();
  expect(again?.textContent).toContain('it may still arrive');
});

test('it counts down, and ends five seconds before the transaction does', async () => {
  const { part } = show(honest[0]?.transaction);
  // Of the 60 seconds that the transaction has left, five are held back. Label and value run
  // together because `textContent` joins them without a space.
  expect(part('tron_tx_expires')?.textContent).toBe('Expires in55 seconds');
  await act(() => vi.advanceTimersByTimeAsync(54_000));
  expect(part('tron_tx_expires')?.textContent).toBe('Expires in1 second');
  expect(part('tron_tx_approve')?.disabled).toBe(false);
  await act(() => vi.advanceTimersByTimeAsync(1_000));
  expect([part('tron_tx_expires'), part('tron_tx_approve')?.disabled]).toEqual([null, true]);
  expect(part('tron_tx_expired')?.textContent).toContain('This transaction expired');
  // Once it has expired, no timer may go on ticking.
  expect(vi.getTimerCount()).toBe(0);
});

// The first row has 55 + 60 = 115 seconds, which is still under two minutes. The second has 655
// seconds, cut down to 10 minutes, and the third 86,455 seconds, cut down to 24 hours.
test.each([
  [60_000, '115 seconds'],
  [600_000, '10 minutes'],
  [86_400_000, '24 hours'],
])('who has time reads no long row of seconds: %s ms earlier there are %s', (earlier, text) => {
  // Moves only the clock of the countdown: `show` still decodes with the `now` of the vectors.
  vi.setSystemTime(now - earlier);
  expect(show(honest[0]?.transaction).part('tron_tx_expires')?.textContent).toBe(`Expires in${text}`);
});
