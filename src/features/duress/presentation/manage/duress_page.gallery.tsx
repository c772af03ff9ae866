/*
 * Shows the duress view in the gallery in typical states, from one decoy to twenty, switched off,
 * busy, and with decoys in the backup alone. Each state is a copy of the initial one with made-up
 * wallets, and the actions do nothing.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { type DuressState, DuressStatus } from '../../domain/duress_status';
import { sampleWallets } from '../../testing/sample_wallets';
import type { DuressActions } from './duress_actions';
import { DuressManageState } from './duress_manage_state';
import { DuressView } from './duress_view';

/**
 * One empty function can stand for every action, since TypeScript accepts a function that takes
 * fewer parameters.
 */
const press = () => {};
const actions: DuressActions = {
  back: press,
  openSetup: press,
  turnOffBiometrics: press,
  openDecoy: press,
  addDecoy: press,
  switchBackup: press,
  restoreFromBackup: press,
  showHowTo: press,
  turnOff: press,
  deleteDecoys: press,
};

export default function DuressPages({ coin }: GalleryPageProps) {
  // Loading must be set to false, or the view would show just its progress circle. The unhidden
  // and left-over wallets become visible as notes in the 'on' samples. The biometric kind stays
  // 'none', so the banner appears just where a sample sets another kind.
  const withDecoys = (count: number, state: DuressState) =>
    DuressManageState.initial.copyWith({
      loading: false,
      status: new DuressStatus({
        state,
        decoys: sampleWallets(count, coin),
        unhidden: sampleWallets(2, coin),
        leftOver: sampleWallets(1, coin),
        biometricsOn: true,
      }),
    });
  // The const assertion keeps the provider a literal type, so that it fits the state's field.
  const backup = { provider: 'googleDrive', switchedOn: true, pending: false, restorable: 0 } as const;
  // The titles double as React keys. In the last sample the two restorable decoys keep isEmpty
  // false; with 0 it would show the progress circle.
  const states: Record<string, DuressManageState> = {
    'one decoy': withDecoys(1, 'on'),
    'three decoys, a sensor, a backup': withDecoys(3, 'on').copyWith({
      biometricKind: 'fingerprint',
      backup,
    }),
    'twenty decoys': withDecoys(20, 'on'),
    off: withDecoys(3, 'off'),
    'one being made': withDecoys(1, 'off').copyWith({ work: 'addingDecoy' }),
    'only in the backup': withDecoys(0, 'none').copyWith({ backup: { ...backup, restorable: 2 } }),
  };
  return (
    <Samples>
      {Object.entries(states).map(([title, state]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 900, margin: '0 -20px' }}>
            <DuressView state={state} actions={actions} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
