/*
 * Draws the screen for the current step on a shared background.
 */
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { StakeAmountStep } from './stake_amount_step';
import { StakeDoneStep } from './stake_done_step';
import { StakeReviewStep } from './stake_review_step';
import type { StakeStepProps } from './stake_step_props';
import { StakeValidatorStep } from './stake_validator_step';

const steps = {
  validator: StakeValidatorStep,
  amount: StakeAmountStep,
  review: StakeReviewStep,
  done: StakeDoneStep,
};

export function StakeFlowView(props: StakeStepProps) {
  // Each step is a component of its own, so a change of step unmounts the old screen and any local
  // state it held.
  const Step = steps[props.state.step];
  return (
    <ZareriBackground>
      <Step {...props} />
    </ZareriBackground>
  );
}
