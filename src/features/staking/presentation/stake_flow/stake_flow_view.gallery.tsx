/*
 * Lays out the stake flow's screens side by side from fixed states, with no wallet or cubit behind
 * them. The states build on each other through `copyWith`, from the validator list to the amount
 * to the review, so a change to an earlier one carries into those made from it.
 */
import { StakeRefusedFailure } from '#/core/error/stake_refused';
import { TransactionFailure } from '#/core/error/transaction_errors';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { samplePending } from '../../testing/sample_pending';
import { sampleSnapshot, sampleValidators } from '../../testing/sample_stakes';
import { StakeFlowState } from './stake_flow_state';
import { StakeFlowView } from './stake_flow_view';

const nothing = () => {};
/**
 * These stand in for the cubit methods that the steps may call. They do nothing, so a tap in the
 * gallery leaves the sample as it is.
 */
const flow = {
  loadValidators: async () => {},
  pick: nothing,
  amountChanged: nothing,
  review: async () => {},
  confirm: async () => {},
};

const { epochEndsAt, minimum } = sampleSnapshot();
const start = StakeFlowState.initial.copyWith({ validators: sampleValidators, usdPrice: 31.37 });
const amount = start.copyWith({
  step: 'amount',
  validator: sampleValidators[2],
  amountText: '12345.678912345',
  available: 98_765_432_112_345n,
  minimum,
  epochEndsAt,
});
/**
 * The pending amount matches the typed text: 12345.678912345 SOL is 12,345,678,912,345 lamports.
 */
const review = amount.copyWith({ step: 'review', pending: samplePending(12_345_678_912_345n, 2_282_880n) });
const refusal = new StakeRefusedFailure('', 'keepForFees', sessionStakingAsset(), 1_000_000n);

/**
 * The titles also serve as React keys, so each must be unique.
 */
const screens: readonly (readonly [title: string, state: StakeFlowState])[] = [
  ['The validators', start],
  ['None of them votes', start.copyWith({ validators: [] })],
  ['No answer', start.copyWith({ validatorsFailed: true })],
  ['An amount', amount],
  ['Nothing typed, nothing known', amount.copyWith({ amountText: '', available: null, minimum: null })],
  ['Refused', amount.copyWith({ failure: refusal })],
  ['Review', review],
  ['No price, and not sent', review.copyWith({ usdPrice: null, failure: new TransactionFailure('') })],
  ['Staked', review.copyWith({ step: 'done' })],
];

export default function StakeFlowGallery() {
  return (
    <Samples>
      {screens.map(([title, state]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px', height: 640 }}>
            <StakeFlowView state={state} flow={flow} onBack={nothing} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
