/*
 * Shows StakingView in a row of fixed states, each as a titled sample with its own height. No
 * cubit takes part: the states are copies of the initial one, and the callbacks do nothing.
 */
import { Sample, Samples } from '#/design_system/gallery/samples';
import { samplePosition, samplePositions, sampleSnapshot } from '../../testing/sample_stakes';
import { StakingState } from './staking_state';
import { StakingView } from './staking_view';

const nothing = () => {};
const many = StakingState.initial.copyWith({ snapshot: sampleSnapshot(), usdPrice: 31.37 });
const stopped = samplePosition('stopped', { voting: false });

/**
 * Titles serve as React keys too, so no two may be equal. The two samples that were never read
 * start from the initial state, whose snapshot is null: refreshing draws a total of 0 and the
 * circle, a failed refresh only the message.
 */
const screens: readonly (readonly [title: string, height: number, state: StakingState])[] = [
  ['No stakes', 560, many.copyWith({ snapshot: sampleSnapshot([]) })],
  ['One', 480, many.copyWith({ snapshot: sampleSnapshot(samplePositions().slice(0, 1)) })],
  ['Many, one of which is being looked into', 1200, many.copyWith({ preparing: 'active' })],
  ['Its validator has stopped voting', 560, many.copyWith({ snapshot: sampleSnapshot([stopped]) })],
  ['No price, and no answer', 1200, many.copyWith({ usdPrice: null, refreshFailed: true })],
  ['Never read', 480, StakingState.initial.copyWith({ refreshing: true })],
  ['Never read, and no answer', 400, StakingState.initial.copyWith({ refreshFailed: true })],
];

export default function StakingGallery() {
  return (
    <Samples>
      {screens.map(([title, height, state]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px', height }}>
            <StakingView
              state={state}
              onRefresh={async () => {}}
              onPrepare={nothing}
              onStake={nothing}
              onBack={nothing}
            />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
