/*
 * Shows ReceiveView once for each listed state, for the coin that the gallery passes in. Each
 * sample lays its few changes over the shared sample state, so everything else is the same in all
 * of them.
 */
import { WalletFailure } from '#/core/error/failures';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleReceiveState } from '../testing/sample_receive_state';
import type { ReceiveState } from './receive_state';
import { ReceiveView } from './receive_view';

/**
 * The titles also serve as React keys, so no two may be alike.
 */
const states: readonly (readonly [title: string, changes: Partial<ReceiveState>])[] = [
  ['Being read', { status: 'loading' }],
  ['Could not be read', { status: 'error', failure: new WalletFailure('not open') }],
  ['Practice coins', { holdsPracticeCoins: true }],
];
/**
 * There is no bloc behind the samples, so these do nothing and a tap leaves the state as it is.
 */
const actions = {
  retry: () => {},
  selectAsset: () => {},
  selectKind: () => {},
  confirmCopy: () => {},
  share: () => {},
};

export default function ReceiveStates({ coin }: GalleryPageProps) {
  return (
    <Samples>
      {states.map(([title, changes]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 480, margin: '0 -20px' }}>
            <ReceiveView
              state={sampleReceiveState(coin).copyWith(changes)}
              aliasHandle={null}
              actions={actions}
              onBack={() => {}}
            />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
