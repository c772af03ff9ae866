/*
 * Draws the offer view in a range of states, without a cubit or a cloud behind it. Two base
 * states, one before and one after turning on, are varied with copyWith, and each entry of the
 * record becomes a titled sample whose buttons do nothing.
 */
import { Sample, Samples } from '#/design_system/gallery/samples';
import type { CloudBackupOfferError } from './cloud_backup_offer_error';
import { CloudBackupOfferState } from './cloud_backup_offer_state';
import { CloudBackupOfferView } from './cloud_backup_offer_view';

const press = () => {};
const offered = new CloudBackupOfferState({
  provider: 'googleDrive',
  status: 'offering',
  walletCovered: false,
  error: null,
});
const on = offered.copyWith({ status: 'on' });
/**
 * Each kind is set on the offered state under a title built from it, so 'quota' becomes 'not
 * turned on: quota'. A kind missing here gets no such sample.
 */
const errors: readonly CloudBackupOfferError[] = [
  'offline',
  'unreachable',
  'noAccount',
  'restricted',
  'wrongPassword',
  'quota',
  'diskFull',
  'needsNewerApp',
  'unsupported',
  'notConfigured',
  'cancelled',
  'generic',
];
const samples: Record<string, CloudBackupOfferState> = {
  'being looked up': offered.copyWith({ status: 'checking' }),
  offered,
  'being turned on': offered.copyWith({ status: 'turningOn' }),
  'the new wallet is safe': on.copyWith({ walletCovered: true }),
  'it will be soon': on,
  ...Object.fromEntries(errors.map((error) => [`not turned on: ${error}`, offered.copyWith({ error })])),
  'turned on, but full': on.copyWith({ error: 'quota' }),
};

export default function CloudBackupOfferSteps() {
  return (
    <Samples>
      {Object.entries(samples).map(([title, state]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 640, margin: '0 -20px' }}>
            <CloudBackupOfferView state={state} onTurnOn={press} onDone={press} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
