// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { AliasState } from '#/features/aliases/presentation/alias_state';
import { ConfirmStep } from '#/features/aliases/presentation/confirm_step';
import { ShieldPlan } from '#/features/home/domain/shield_plan';
import { ShieldConfirmView } from '#/features/home/presentation/pools/shield_confirm_view';
import { StakeActionPlan } from '#/features/staking/domain/stake_action_plan';
import { StakeActionView } from '#/features/staking/presentation/positions/stake_action_view';
import { samplePending } from '#/features/staking/testing/sample_pending';
import { samplePositions } from '#/features/staking/testing/sample_stakes';
import { SwapOrderFrame } from '#/features/swap/presentation/deposit/swap_order_frame';

// The clock must be fake before a view is rendered, so that the time it notes when it appears and
// the time of the taps come from the same clock.
beforeEach(() => {
  vi.useFakeTimers();
});
// Unmounts first, while the clock is still fake, so that timers begun by the view are cleared on
// the clock that made them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Undefined if there are no samples. "Unstake" then draws nothing and `getByRole` throws, so the
 * test can't pass without a button.
 */
const [position] = samplePositions();

/** What comes where somebody may still be tapping, and pays. */
const views: Readonly<Record<string, (pay: () => void) => ReactNode>> = {
  'Confirm & send': (pay) => <SendCtaBar label="Confirm & send" onPressed={pay} />,
  // `onAnswer` also brings the refusal, so only a confirmed answer counts as paying.
  Shield: (pay) => (
    <ShieldConfirmView
      coin={CoinType.zcash}
      plan={new ShieldPlan({ amount: 2n, fee: 1n })}
      onAnswer={(isConfirmed) => isConfirmed && pay()}
    />
  ),
  Unstake: (pay) =>
    position && (
      <StakeActionView
        plan={new StakeActionPlan({ position, pending: samplePending(1n) })}
        epochEndsAt={null}
        usdPrice={null}
        isSending={false}
        onConfirm={pay}
      />
    ),
  'Register ann': (pay) => (
    <ConfirmStep
      state={AliasState.initial.copyWith({ flow: 'confirm', input: 'ann' })}
      address=""
      onBack={() => {}}
      onRegister={pay}
    />
  ),
  'Send 2 BTC': (pay) => (
    <SwapOrderFrame
      header={null}
      buttons={[{ label: 'Send 2 BTC', viewKey: 'swap_deposit_accept_amount', isMain: true, onPressed: pay }]}
    >
      {null}
    </SwapOrderFrame>
  ),
};

// The four early taps come 300, 600, 900 and 1200 ms after the view was drawn. The last is later
// than the one-second pause that suffices below, so the age of the button is not enough: the pause
// since the previous tap counts. The tap at 2200 ms follows a full second of rest and pays.
test.each(Object.entries(views))('"%s" pays for who has read it, not for who taps on', (label, draw) => {
  const pay = vi.fn();
  render(draw(pay));
  const button = screen.getByRole('button', { name: label });
  const tapAfter = (pauseMs: number) =>
    act(() => {
      vi.advanceTimersByTime(pauseMs);
      for (const type of ['pointerdown', 'pointerup', 'click']) {
        // React listens at its root, so the events must bubble. A click by pointer has a `detail`
        // of 1, whereas one from the keyboard has 0.
        button.dispatchEvent(new PointerEvent(type, { bubbles: true, detail: Number(type === 'click') }));
      }
    });
  for (let tap = 0; tap < 4; tap += 1) {
    tapAfter(300);
  }
  expect(pay).not.toHaveBeenCalled();
  tapAfter(1_000);
  expect(pay).toHaveBeenCalledOnce();
});
