// @vitest-environment happy-dom
import { cleanup, configure, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { NetworkFailure } from '#/core/error/failures';
import { initSampleWallet } from '#/features/send/testing/init_sample_wallet';
import { sl } from '#/toolkit/locator';
import { samplePrivatePay } from '../../testing/sample_private_pay';
import { privatePayReviewLabel } from '../form/private_pay_review_label';
import { PrivatePayReviewView } from './private_pay_review_view';

// The components mark their elements with data-key, so the ByTestId queries have to look there.
configure({ testIdAttribute: 'data-key' });
beforeEach(() => initSampleWallet('Everyday wallet', []));
// Clearing the locator keeps one test's sample wallet from reaching the next.
afterEach(() => {
  cleanup();
  sl.reset();
});

/**
 * A state that can be confirmed; each test below spoils it in one respect.
 */
const reviewed = samplePrivatePay('USDC:ETH', '25').copyWith({ step: 'review' });

// 250,000 units are 25 tdUSD, so the first case relies on the sample's quote costing more than
// that. The last one has no quote at all and a failure that explains it.
test.each([
  [{ tdusdBalance: 250_000n }, 'private_pay_need_tdusd'],
  [{ zanoBalance: 0n }, 'private_pay_need_zano'],
  [{ quote: null, quoteFailure: new NetworkFailure('no route') }, 'private_pay_quote_failure'],
])('what can’t be confirmed any more says why: %o', (changes, reason) => {
  render(<PrivatePayReviewView state={reviewed.copyWith(changes)} add={() => {}} />);
  expect(screen.getByTestId('private_pay_confirm')).toHaveProperty('disabled', true);
  expect(screen.getByTestId(reason).textContent).not.toBe('');
});

test('nobody is told to add coins for the fee that only have to be confirmed', () => {
  // Nothing is spendable, so the blocker is still 'zano', but the locked 49.99 ZANO would cover
  // the fee. That makes isFeeLocked true and changes both the notice and the label.
  const state = reviewed.copyWith({ zanoBalance: 0n, zanoLocked: 49_990_000_000_000n });
  render(<PrivatePayReviewView state={state} add={() => {}} />);
  expect(screen.getByText('49.99 ZANO locked until confirmed')).toBeTruthy();
  expect(screen.queryByTestId('private_pay_need_zano')).toBeNull();
  expect(privatePayReviewLabel(state)).toBe('ZANO locked');
});
