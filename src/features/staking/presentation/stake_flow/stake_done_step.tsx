/*
 * Closes a stake with a check mark, a title and one sentence that names the amount and the
 * validator, plus an estimated time when `stakingEta` returns one. It only reads the state it is
 * given, and its single button calls `onBack`. In the flow page that call finds no step behind
 * `done`, so the route closes with true.
 */
import { CheckIcon } from '#/design_system/icons/icons';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendStep } from '#/design_system/payment/send_step';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { SendMessages } from '#/l10n/send_messages';
import { StakingMessages } from '#/l10n/staking_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { stakingAmountText, stakingEta } from '../staking_texts';
import styles from './stake_done_step.module.css';
import type { StakeStepProps } from './stake_step_props';

export function StakeDoneStep({ state, onBack }: StakeStepProps) {
  const { epochEndsAt, pending, validator } = state;
  const heading = useStepFocus();
  // A successful send leaves `pending` in the state, so this is the amount that was built. The 0n
  // only satisfies the type, which allows null.
  const amount = stakingAmountText(pending?.amount ?? 0n);
  const name = validator?.name ?? '';
  const eta = stakingEta(epochEndsAt);
  return (
    <SendStep bar={<SendCtaBar label={SendMessages.done} onPressed={onBack} viewKey="stake_done" />}>
      <div className={styles.told}>
        <IconBadge isLarge icon={CheckIcon} color="var(--success)" />
        <h1 ref={heading} className={styles.title} tabIndex={-1} data-key="stake_done_title">
          {StakingMessages.staked}
        </h1>
        <p className={styles.body}>
          {eta === null
            ? StakingMessages.stakingDoneBodySoon(amount, name)
            : StakingMessages.stakingDoneBody(amount, name, eta)}
        </p>
      </div>
    </SendStep>
  );
}
