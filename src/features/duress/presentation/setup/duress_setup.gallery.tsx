/*
 * Lays out the setup view in its various states for the gallery, without a cubit or a service
 * behind it. The states are derived by copyWith from one common start and collected under their
 * titles, and then each is drawn in a box of fixed height. The actions do nothing, so a tap leaves
 * a sample as it is.
 */
import { PinCooldown } from '#/core/security/pin_cooldown';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleWallets } from '../../testing/sample_wallets';
import type { DuressSetupActions } from './duress_setup_actions';
import { DuressSetupState } from './duress_setup_state';
import { DuressSetupView } from './duress_setup_view';

/**
 * One empty function fits all the actions, because TypeScript accepts a function that takes fewer
 * parameters than asked for.
 */
const press = () => {};
const actions: DuressSetupActions = {
  start: press,
  back: press,
  finish: press,
  confirmDecoys: press,
  toggleWallet: press,
  submitCurrentPin: press,
  submitPin: press,
  submitConfirm: press,
  chooseBiometrics: press,
};

export default function DuressSetup({ coin }: GalleryPageProps) {
  const begun = DuressSetupState.initial('create').copyWith({
    loading: false,
    biometricsOn: true,
    biometricKind: 'fingerprint',
    backupProvider: 'googleDrive',
  });
  // As after loading, all wallets are selected: a count of 3 gives three wallets, their three ids
  // and a decoyCount of 3. The states below can still override that, as the one with none picked
  // does.
  const withWallets = (count: number) => {
    const wallets = sampleWallets(count, coin);
    const selected = new Set(wallets.map(({ id }) => id));
    return begun.copyWith({ wallets, selected, decoyCount: count });
  };
  const states: Record<string, DuressSetupState> = {
    'being read': DuressSetupState.initial('create'),
    'the idea': begun,
    'the own PIN, wrong': begun.copyWith({ step: 'currentPin', pinError: 'incorrect' }),
    'the duress PIN': begun.copyWith({ step: 'pin' }),
    'checked too often': begun.copyWith({
      step: 'pin',
      pinError: 'taken',
      cooldown: PinCooldown.forWait(3_600_000),
    }),
    'once more': begun.copyWith({ step: 'confirm' }),
    'none picked': withWallets(3).copyWith({ step: 'decoys', selected: new Set() }),
    'not created': withWallets(3).copyWith({ step: 'decoys', failed: true }),
    biometrics: begun.copyWith({ step: 'biometrics' }),
    'biometrics, after a failure': begun.copyWith({
      step: 'biometrics',
      biometricKind: 'face',
      failed: true,
    }),
  };
  for (const count of [1, 3, 20]) {
    const state = withWallets(count);
    states[`wallets: ${count}`] = state.copyWith({ step: 'decoys' });
    // Halfway, rounded down: 0 of 1, 1 of 3 and 10 of 20 created.
    states[`being created: ${count}`] = state.copyWith({ step: 'working', created: Math.floor(count / 2) });
    states[`done: ${count}`] = state.copyWith({ step: 'done' });
  }
  return (
    <Samples>
      {Object.entries(states).map(([title, state]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 640, margin: '0 -20px' }}>
            <DuressSetupView state={state} actions={actions} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
