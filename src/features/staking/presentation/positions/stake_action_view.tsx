/*
 * Lays out the question whether to unstake or withdraw: a sentence on the effect, the network fee
 * and the button to confirm. It holds no plan or progress of its own; the plan decides the
 * wording, and the parent says when sending is under way.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { useUnreadButtons } from '#/design_system/payment/use_unread_taps';
import { SendMessages } from '#/l10n/send_messages';
import { StakingMessages } from '#/l10n/staking_messages';
import type { StakeActionPlan } from '../../domain/stake_action_plan';
import { stakingAmountText, stakingApproxUsd, stakingEta } from '../staking_texts';
import styles from './stake_action_view.module.css';

interface StakeActionViewProps {
  readonly plan: StakeActionPlan;
  /**
   * Null when unknown; the text then does without a time.
   */
  readonly epochEndsAt: Date | null;
  readonly usdPrice: number | null;
  /**
   * Makes the button busy and takes its handler away, so a second tap can't confirm the plan
   * twice.
   */
  readonly isSending: boolean;
  readonly onConfirm: () => void;
}

/** What an unstake or a withdrawal does and costs. */
export function StakeActionView({ plan, epochEndsAt, usdPrice, isSending, onConfirm }: StakeActionViewProps) {
  const { fee } = plan.pending;
  const action = stakeActionLabel(plan);
  const unread = useUnreadButtons();
  return (
    <SendSheetShell title={action}>
      <p className={styles.body} data-key="stake_action_body">
        {bodyOf(plan, epochEndsAt)}
      </p>
      <SendInfoCard>
        <SendInfoRow label={SendMessages.networkFee}>
          <FigureWithApprox figure={stakingAmountText(fee)} approx={stakingApproxUsd(fee, usdPrice)} />
        </SendInfoRow>
      </SendInfoCard>
      <div className={styles.button} {...unread}>
        <ZareriCtaButton
          label={action}
          busy={isSending}
          onPressed={isSending ? undefined : onConfirm}
          viewKey="stake_action_confirm"
        />
      </div>
    </SendSheetShell>
  );
}

/**
 * Shared by the title, the button and the label of the sheet, so that they name the action alike.
 */
export function stakeActionLabel({ withdraws }: StakeActionPlan): string {
  return withdraws ? StakingMessages.withdraw : StakingMessages.unstake;
}

/**
 * The order matters. A withdrawal is told with its amount whatever the epoch does, and a stake
 * that is still starting has a sentence without amount or time. What is left is an unstake that
 * has to wait, so the end of the epoch is looked at only then.
 */
function bodyOf({ position, withdraws }: StakeActionPlan, epochEndsAt: Date | null): string {
  const amount = stakingAmountText(position.lamports);
  if (withdraws) {
    return StakingMessages.stakingWithdrawBody(amount);
  }
  if (position.status === 'starting') {
    return StakingMessages.unstakeNotStarted;
  }
  const eta = stakingEta(epochEndsAt);
  return eta === null
    ? StakingMessages.stakingUnstakeBodySoon(amount)
    : StakingMessages.stakingUnstakeBody(amount, eta);
}
