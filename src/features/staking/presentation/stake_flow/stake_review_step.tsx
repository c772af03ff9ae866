/*
 * Shows the built stake for a last look before it is sent: the amount, the validator, the costs
 * and the total. The figures come from the pending transaction and not from the typed text, so
 * they are those of the stake that `confirm` sends. Confirming goes to the cubit, whose state then
 * shows the button as busy, moves on to `done`, or brings a failure that appears below the card.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import { amountText } from '#/core/money/amount_text';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { ReviewFailure } from '#/design_system/payment/review_failure';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { SendMessages } from '#/l10n/send_messages';
import { StakingMessages } from '#/l10n/staking_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { StakingFigure } from '../staking_figure';
import { stakingAmountText, stakingApproxUsd } from '../staking_texts';
import styles from './stake_review_step.module.css';
import type { StakeStepProps } from './stake_step_props';

/**
 * Without a pending stake this renders nothing. `Review` can therefore take a `pending` that is
 * never null, and passing it separately carries that narrowed type along.
 */
export function StakeReviewStep(step: StakeStepProps) {
  const { pending } = step.state;
  return pending && <Review {...step} pending={pending} />;
}

/**
 * While the stake is being sent, both the back button and the confirm button lose their handlers,
 * in step with the cubit, which ignores `back` and a second `confirm` during that time.
 */
function Review({ state, flow, onBack, pending }: StakeStepProps & { pending: PendingTransaction }) {
  // `accountSetup` is a getter that reads the pending stake's terms. When it is null its row is
  // left out and it counts as 0n in the total.
  const { accountSetup, failure, submitting, usdPrice, validator } = state;
  // The total adds amount, fee and account setup in lamports: 2,000,000,000 + 5,000 + 2,282,880
  // gives 2,002,287,880. Adding them as bigints before formatting keeps rounding of the single
  // figures out of the sum.
  const { amount, fee } = pending;
  const asset = sessionStakingAsset();
  // The heading that takes this ref has a `tabIndex` of -1, so code can focus it while the Tab key
  // passes it by.
  const heading = useStepFocus();
  return (
    <SendStep
      header={
        <PushScreenHeader title={StakingMessages.reviewTitle} onBack={submitting ? undefined : onBack} />
      }
      bar={
        <SendCtaBar
          label={StakingMessages.stake}
          busy={submitting}
          onPressed={submitting ? undefined : () => void flow.confirm()}
          viewKey="stake_confirm"
        />
      }
    >
      <div className={styles.figure}>
        <StakingFigure
          label={
            <h2 ref={heading} className={styles.heading} tabIndex={-1}>
              <AccentFieldLabel text={StakingMessages.youAreStaking} />
            </h2>
          }
          amount={amount}
          usdPrice={usdPrice}
          viewKey="stake_review_amount"
        />
      </div>
      <SendInfoCard>
        <SendInfoRow label={StakingMessages.validator}>{validator?.name}</SendInfoRow>
        {accountSetup !== null && (
          <SendInfoRow
            label={SendMessages.accountSetup}
            hint={StakingMessages.setupReturned}
            viewKey="stake_review_setup"
          >
            <FigureWithApprox
              figure={amountText(accountSetup, asset, { displayDecimals: asset.decimals })}
              approx={stakingApproxUsd(accountSetup, usdPrice)}
            />
          </SendInfoRow>
        )}
        <SendInfoRow label={SendMessages.networkFee} viewKey="stake_review_fee">
          <FigureWithApprox figure={stakingAmountText(fee)} approx={stakingApproxUsd(fee, usdPrice)} />
        </SendInfoRow>
        <SendInfoRow label={SendMessages.total} isEmphasized viewKey="stake_review_total">
          <FigureWithApprox
            figure={`${AmountFormatter.formatTotal([amount, fee, accountSetup ?? 0n], asset)} ${asset.ticker}`}
          />
        </SendInfoRow>
      </SendInfoCard>
      {failure && <ReviewFailure text={failure.localizedMessage()} viewKey="stake_review_failure" />}
    </SendStep>
  );
}
