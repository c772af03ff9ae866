import type { StakeFlowCubit } from './stake_flow_cubit';
import type { StakeFlowState } from './stake_flow_state';

export interface StakeStepProps {
  readonly state: StakeFlowState;
  readonly flow: Pick<StakeFlowCubit, 'loadValidators' | 'pick' | 'amountChanged' | 'review' | 'confirm'>;
  /** One step back, or out of the last one. */
  readonly onBack: () => void;
}
