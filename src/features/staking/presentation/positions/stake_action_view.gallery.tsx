/*
 * Shows the confirmation of an unstake or a withdrawal for the sample positions that allow one,
 * with some of the optional figures left out.
 */
import { Sample, Samples } from '#/design_system/gallery/samples';
import { StakeActionPlan } from '../../domain/stake_action_plan';
import { samplePending } from '../../testing/sample_pending';
import { samplePositions, sampleSnapshot } from '../../testing/sample_stakes';
import { StakeActionView } from './stake_action_view';

const nothing = () => {};
const { epochEndsAt } = sampleSnapshot();

/**
 * The index counts the positions left after the filter: the second has no dollar price and the
 * third no end of the epoch. Withdrawable ones appear as being sent, so the busy button can be
 * seen as well.
 */
export default function StakeActionGallery() {
  return (
    <Samples>
      {samplePositions()
        .filter(({ canUnstake, status, settling }) => canUnstake || (status === 'withdrawable' && !settling))
        .map((position, index) => (
          <Sample key={position.address} title={position.address}>
            <div style={{ margin: '0 -20px' }}>
              <StakeActionView
                plan={new StakeActionPlan({ position, pending: samplePending(position.lamports) })}
                epochEndsAt={index === 2 ? null : epochEndsAt}
                usdPrice={index === 1 ? null : 31.37}
                isSending={position.status === 'withdrawable'}
                onConfirm={nothing}
              />
            </div>
          </Sample>
        ))}
    </Samples>
  );
}
