/*
 * Connects the cubit to the view: states go down as props and a press calls turnOn, whose promise
 * is dropped because its result arrives as a state.
 */
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { CloudBackupOfferCubit } from './cloud_backup_offer_cubit';
import { CloudBackupOfferView } from './cloud_backup_offer_view';

interface CloudBackupOfferStepProps {
  readonly cubit: CloudBackupOfferCubit;
  /** The person is through with the offer. */
  readonly onDone: () => void;
}

export function CloudBackupOfferStep({ cubit, onDone }: CloudBackupOfferStepProps) {
  const state = useBlocState(cubit, (state) => state);
  return <CloudBackupOfferView state={state} onTurnOn={() => void cubit.turnOn()} onDone={onDone} />;
}
