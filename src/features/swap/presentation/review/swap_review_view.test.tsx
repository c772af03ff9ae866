// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { initSampleWallet } from '#/features/send/testing/init_sample_wallet';
import { BridgeDepositBelowMarketFailure } from '../../domain/bridge/bridge_deposit_failures';
import { sampleSwapOf } from '../../testing/sample_swaps';
import { UnifiedSwapBelowMarketAccepted, UnifiedSwapConfirmed } from '../unified_swap_event';
import type { UnifiedSwapFields } from '../unified_swap_fields';
import { SwapReviewView } from './swap_review_view';

initSampleWallet('Everyday wallet');
afterEach(cleanup);

/**
 * Renders the review and presses its button straight away. A disabled button ignores `click()`, so
 * `add` then stays uncalled; a button that isn't there gives no label and counts as not enabled.
 */
function show(changes: Partial<UnifiedSwapFields> = {}) {
  const add = vi.fn();
  const state = sampleSwapOf(CoinType.ethereum, { status: 'review', ...changes });
  const { container } = render(<SwapReviewView header={null} state={state} add={add} />);
  // Looked up in this render's own container, because one test may call `show` twice before
  // `cleanup` runs.
  const confirm = container.querySelector<HTMLButtonElement>('[data-key="swap_confirm"]');
  confirm?.click();
  return { add, label: confirm?.textContent, isEnabled: confirm?.disabled === false };
}

test('a swap is confirmed; one below the market with the bridge’s value that the user has read', () => {
  const ordinary = show();
  expect(ordinary.label).toBe('Confirm swap');
  expect(ordinary.add).toHaveBeenCalledExactlyOnceWith(new UnifiedSwapConfirmed());

  // The values 960, 1000 and 7 all differ, so the expected 960 can only be the bridge's value and
  // not the market's or the failure's other number.
  const values = { bridgeValue: 960n, marketValue: 1000n };
  const below = show({ failure: new BridgeDepositBelowMarketFailure('', 7n, values) });
  expect(below.label).toBe('Deposit anyway');
  expect(below.add).toHaveBeenCalledExactlyOnceWith(new UnifiedSwapBelowMarketAccepted({ amount: 960n }));
});

// Each row changes one thing about a state that the test above could confirm, so that change alone
// must be what disables the button.
test.each<[why: string, changes: Partial<UnifiedSwapFields>]>([
  ['it is being confirmed', { status: 'confirming' }],
  ['newer quotes are on their way', { quoting: true }],
  ['the quotes were for another amount', { quotedAmount: 1n }],
])('nothing is confirmed while %s', (_, changes) => {
  const { add, isEnabled } = show(changes);
  expect(isEnabled).toBe(false);
  expect(add).not.toHaveBeenCalled();
});
