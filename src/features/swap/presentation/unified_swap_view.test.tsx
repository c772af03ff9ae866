// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { initSampleWallet } from '#/features/send/testing/init_sample_wallet';
import { sampleOrder, sampleSwapOf } from '../testing/sample_swaps';
import type { UnifiedSwapStatus } from './unified_swap_fields';
import { UnifiedSwapView } from './unified_swap_view';

initSampleWallet('Everyday wallet');
// Unmounts what a case has rendered, so that no screen is left in the document for the next one.
afterEach(cleanup);

/**
 * Nothing is tapped here: only the presence of the buttons counts.
 */
const nothing = () => {};

/** Which of both ways out of the header are there. */
function exitsDuring(status: UnifiedSwapStatus) {
  const swap = sampleSwapOf(CoinType.ethereum);
  // Up to "creating" there is no order yet. "loading" gets one too, which its screen doesn't read.
  const order = ['form', 'review', 'confirming', 'creating'].includes(status) ? null : sampleOrder(swap);
  const { container } = render(
    <UnifiedSwapView
      state={swap.copyWith({ status, order })}
      add={nothing}
      form="The form"
      payer="Everyday wallet"
      onOpenHistory={nothing}
      onLeave={nothing}
    />,
  );
  // Looks for the key and not for a label, so the texts can change without breaking the test.
  const has = (key: string) => container.querySelector(`[data-key="${key}"]`) !== null;
  return { back: has('push_header_back'), history: has('swap_history_open') };
}

// During the review the way back leads to the form, and its header has no history button. From
// "confirming" to "depositing" both are gone, and they return once the order is followed.
test.each<[UnifiedSwapStatus, ReturnType<typeof exitsDuring>]>([
  ['loading', { back: true, history: true }],
  ['form', { back: true, history: true }],
  ['review', { back: true, history: false }],
  ['confirming', { back: false, history: false }],
  ['creating', { back: false, history: false }],
  ['depositing', { back: false, history: false }],
  ['monitoring', { back: true, history: true }],
])('nothing leads away while money is on its way: %s', (status, exits) => {
  expect(exitsDuring(status)).toEqual(exits);
});
