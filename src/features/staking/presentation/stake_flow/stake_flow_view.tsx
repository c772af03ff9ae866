import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { StakeAmountStep } from './stake_amount_step';
import { StakeDoneStep } from './stake_done_step';
import type { StakeFlowCubit } from './stake_flow_cubit';
import type { StakeFlowState } from './stake_flow_state';
import { StakeReviewStep } from './stake_review_step';
import { StakeValidatorStep } from './stake_validator_step';

export interface StakeStepProps {
  readonly state: StakeFlowState;
  readonly flow: Pick<StakeFlowCubit, 'loadValidators' | 'pick' | 'amountChanged' | 'review' | 'confirm'>;
  /** One step back, or out of the last one. */
  readonly onBack: () => void;
}

const steps = {
  validator: StakeValidatorStep,
  amount: StakeAmountStep,
  review: StakeReviewStep,
  done: StakeDoneStep,
};

export function StakeFlowView(props: StakeStepProps) {
  const Step = steps[props.state.step];
  return (
    <ZareriBackground>
      <Step {...props} />
    </ZareriBackground>
  );
}
