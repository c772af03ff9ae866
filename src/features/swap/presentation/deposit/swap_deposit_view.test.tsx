// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { bridgeProviderId } from '../../domain/swap_provider';
import { sampleOrder, sampleOutsideSwap, sampleSwapOf } from '../../testing/sample_swaps';
import type { UnifiedSwapState } from '../unified_swap_state';
import { SwapDepositView } from './swap_deposit_view';

const [paid, received] = [sampleSwapOf(CoinType.ethereum), sampleOutsideSwap(CoinType.ethereum)];
const order = sampleOrder(paid);
const due = order.amount ?? 0n;
/**
 * The last argument is the amount now asked for, and the one that acceptAmount has to be given;
 * the one before it is the old amount, a single smallest unit.
 */
const changed = new SwapDepositAmountChangedFailure(swapFormattingAsset(paid.from), 1n, due);

// getAllByRole searches the whole body, so a view left over from an earlier test could be found in
// place of the new one.
afterEach(cleanup);

/**
 * New spies for each view, so that calls counted in one test don't show up in the next.
 */
const makeActions = () => ({
  refresh: vi.fn(),
  retry: vi.fn(),
  acceptAmount: vi.fn(),
  newSwap: vi.fn(),
  cancel: vi.fn(),
  done: vi.fn(),
});

/**
 * Renders the view and reads it as a user would. Only buttons within the lower bar are collected,
 * in page order; those on the cards, such as copying or the toggle for details, stay out of
 * labels. The text is that of the whole view.
 */
function show(state: UnifiedSwapState) {
  const actions = makeActions();
  const { container } = render(<SwapDepositView header={null} state={state} actions={actions} />);
  const buttons = [...container.querySelectorAll<HTMLButtonElement>('[data-lower-bar] button')];
  return {
    actions,
    buttons,
    labels: buttons.map((button) => button.textContent),
    text: container.textContent,
  };
}

// Several rows differ in one field, to pin down what it changes. With isResumed a deposit in doubt
// gains "New swap", and an unpaid order names its amount in place of "Try again". The amount is
// 1234500000000000000001 smallest units at 18 decimals; an ordinary number would lose the final 1,
// so the label also proves that the figure stays a bigint up to the text.
test.each<[what: string, state: UnifiedSwapState, labels: string[]]>([
  ['being made', paid.copyWith({ status: 'creating' }), []],
  ['unpaid, from outside', received.copyWith({ status: 'monitoring', order }), ['Cancel', 'Refresh']],
  [
    'paid by the wallet',
    paid.copyWith({ status: 'monitoring', order, deposit: { kind: 'sent', txId: 'ab' } }),
    ['Refresh'],
  ],
  [
    'in doubt since this screen was opened',
    paid.copyWith({ status: 'monitoring', order, deposit: { kind: 'leaving', txId: '' } }),
    ['Check again'],
  ],
  [
    'in doubt since the app ended',
    paid.copyWith({ status: 'monitoring', order, deposit: { kind: 'leaving', txId: '' }, isResumed: true }),
    ['New swap', 'Check again'],
  ],
  [
    'unpaid since the app ended',
    paid.copyWith({ status: 'depositFailed', order, isResumed: true }),
    ['Send 1,234.500000000000000001 ETH', 'Cancel'],
  ],
  [
    'never ending',
    paid.copyWith({ status: 'monitoring', order: order.copyWith({ status: 'exchanging' }), isResumed: true }),
    ['New swap', 'Refresh'],
  ],
  ['unpaid by the wallet', paid.copyWith({ status: 'depositFailed', order }), ['Cancel', 'Try again']],
  [
    'with a memo that the wallet can’t send',
    paid.copyWith({ status: 'depositFailed', order: order.copyWith({ depositExtraId: '1' }) }),
    ['Cancel'],
  ],
  [
    'refunded',
    paid.copyWith({ status: 'completed', order: order.copyWith({ status: 'refunded' }) }),
    ['New swap', 'Done'],
  ],
  ['within Zano', paid.copyWith({ status: 'completed', nativeTxId: 'ab' }), ['Done']],
])('what can be done with an order %s', (_, state, labels) => {
  // Compared as a list, so the order of the buttons counts as well.
  expect(show(state).labels).toEqual(labels);
});

test('whoever can’t see the order hears how far it is, wherever the keys are', () => {
  // A final status goes with a completed swap and any other with one being monitored, so that the
  // view switches its layout between the two renders.
  const at = (status: SwapOrderStatus) => (
    <SwapDepositView
      header={null}
      state={paid.copyWith({
        status: SwapOrderStatus.isTerminal(status) ? 'completed' : 'monitoring',
        order: order.copyWith({ status }),
      })}
      actions={makeActions()}
    />
  );
  const { getAllByRole, rerender } = render(at('exchanging'));
  // The element is kept and read again after the second render. Screen readers announce a change
  // inside a live region that is already there, so the text must change in this same element; a
  // new one would leave the old text here and fail the test.
  const [spoken] = getAllByRole('status');
  expect(spoken?.textContent).toBe(SwapOrderMessages.statuses.exchanging);
  rerender(at('refunded'));
  expect(spoken?.textContent).toBe(SwapOrderMessages.statuses.refunded);
});

test('an amount that has changed is accepted as it stands on the button, with every digit', () => {
  const state = paid.copyWith({ status: 'depositFailed', order, failure: changed });
  const { actions, buttons, labels } = show(state);
  expect(labels).toEqual(['Send 1,234.500000000000000001 ETH', 'Cancel']);
  // The first button is the one that sends. Its action must get the exact bigint of the label,
  // once.
  buttons[0]?.click();
  expect(actions.acceptAmount).toHaveBeenCalledExactlyOnceWith(due);
});

test('who has paid a fee for a deposit that failed on its chain does not read that nothing has moved', () => {
  // "as const" keeps kind as the literal "unsent" instead of a plain string, which the type of a
  // deposit would not accept.
  const deposit = { kind: 'unsent', txId: '', hasFailedOnChain: true } as const;
  const { text } = show(paid.copyWith({ status: 'depositFailed', order, deposit }));
  expect(text).toContain(SwapOrderMessages.failedOnChain);
  // The title and the other explanations could still say it, so the whole text is searched for
  // both phrasings.
  expect(text).not.toMatch(/not sent|never left/);
  cleanup();
  // The same holds once the order has ended. The bridge is chosen because it has a text of its own
  // for failures, and the failure on the chain has to come before it.
  const ended = sampleOrder(paid, { provider: bridgeProviderId, status: 'failed', hasFailedOnChain: true });
  expect(show(paid.copyWith({ status: 'completed', order: ended })).text).toContain(
    SwapOrderMessages.failedOnChain,
  );
});

test('while the wallet pays, nothing can be pressed, and nobody reads that they may leave', () => {
  const { buttons, text } = show(paid.copyWith({ status: 'depositing', order }));
  // This holds for a bar without buttons too; what counts is that none can be pressed.
  expect(buttons.every((button) => button.disabled)).toBe(true);
  expect(text).not.toContain(SwapOrderMessages.mayLeave);
  cleanup();
  // With the deposit sent, the provider does the rest, and the hint that one may leave appears.
  const sent = show(paid.copyWith({ status: 'monitoring', order, deposit: { kind: 'sent', txId: 'ab' } }));
  expect(sent.text).toContain(SwapOrderMessages.mayLeave);
});
