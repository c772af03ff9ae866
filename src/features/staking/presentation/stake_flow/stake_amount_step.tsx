/*
 * Draws the step in which the user types how much to stake, and leaves the decisions to the flow.
 * Typed text passes through stakeAmountFormatter to flow.amountChanged(), and the field shows the
 * amountText that comes back in the state. A review starts from the bar, from the Enter key or,
 * for the maximum, from its own button, and none of them starts one while pricing runs.
 */
import { useLayoutEffect, useRef } from 'react';
import { formatEdit } from '#/design_system/controls/format_edit';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendStep } from '#/design_system/payment/send_step';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { SendMessages } from '#/l10n/send_messages';
import { StakingMessages } from '#/l10n/staking_messages';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { stakingAmountText } from '../staking_texts';
import { stakeAmountFormatter } from './stake_amount_formatter';
import styles from './stake_amount_step.module.css';
import type { StakeStepProps } from './stake_step_props';

/**
 * The formatter turns a typed "1,5" into "1.5". With that as amountText, `--length` is 3 for the
 * stylesheet; an empty text still counts as 1, which leaves room for the placeholder.
 */
export function StakeAmountStep({ state, flow, onBack }: StakeStepProps) {
  // When `available` or `minimum` is null its line is left out, so an unknown amount is never
  // shown as 0.
  const { amountText, available, failure, minimum, pricing, typedAmount, validator } = state;
  const { ticker } = sessionStakingAsset();
  const field = useRef<HTMLInputElement>(null);
  // One value governs both the bar and the Enter key: it is undefined while pricing runs or
  // typedAmount is null, and Enter then does nothing. The button for the maximum needs no typed
  // amount, so it goes around this and has its own `disabled`.
  const review = pricing || typedAmount === null ? undefined : () => void flow.review();
  // The empty dependency list makes this run once, when the step appears, so later renders don't
  // pull the focus back. preventScroll keeps the browser from scrolling to the field.
  useLayoutEffect(() => field.current?.focus({ preventScroll: true }), []);
  return (
    <SendStep
      header={
        <PushScreenHeader
          title={StakingMessages.stakingStakeCta(ticker)}
          subtitle={validator?.name}
          onBack={onBack}
        />
      }
      bar={
        <SendCtaBar
          label={SendMessages.review}
          busy={pricing}
          reason={pricing ? '' : SendMessages.enterAmount}
          onPressed={review}
          hint={failure?.localizedMessage()}
          isHintError
          viewKey="stake_review"
        />
      }
    >
      <label className={styles.field}>
        <input
          ref={field}
          className={styles.amount}
          style={{ '--length': Math.max(1, amountText.length) }}
          value={amountText}
          placeholder="0"
          inputMode="decimal"
          autoComplete="off"
          // A disabled field would lose the focus, and with it the phone's keyboard.
          readOnly={pricing}
          aria-label={SendMessages.amount}
          data-key="stake_amount"
          onChange={({ target }) =>
            flow.amountChanged(formatEdit(target, amountText, [stakeAmountFormatter]))
          }
          onKeyDown={({ key }) => key === 'Enter' && review?.()}
        />
        <span className={styles.ticker}>{ticker}</span>
      </label>
      <div className={styles.funds}>
        {available !== null && (
          <bdi data-key="stake_available">{SendMessages.sendAvailable(stakingAmountText(available))}</bdi>
        )}
        <button
          type="button"
          className={styles.max}
          disabled={pricing}
          data-key="stake_max"
          data-ripple
          onClick={() => void flow.review({ max: true })}
        >
          {SendMessages.max}
        </button>
      </div>
      {minimum !== null && (
        <p className={styles.minimum} data-key="stake_minimum">
          {StakingMessages.stakingAmountMinimum(stakingAmountText(minimum))}
        </p>
      )}
    </SendStep>
  );
}
