/*
 * Joins a cubit and its view into one offer, with the same cubit behind check, build and close.
 */
import type { CloudBackupOffer } from '#/features/onboarding/presentation/cloud_backup_offer';
import { sl } from '#/toolkit/locator';
import { initRestoreDependencies } from './injection_container';
import { cloudBackupOfferCubitToken } from './presentation/offer/cloud_backup_offer_cubit';
import { CloudBackupOfferStep } from './presentation/offer/cloud_backup_offer_step';

export function newCloudBackupOffer(): CloudBackupOffer {
  // Has to come before the lookup, whose token it registers.
  sl.registerOnce(initRestoreDependencies);
  const cubit = sl.get(cloudBackupOfferCubitToken);
  return {
    check: async () => {
      // The cubit answers through its state, so the status is read after the wait.
      await cubit.check();
      return cubit.state.status === 'offering';
    },
    build: (onDone) => <CloudBackupOfferStep cubit={cubit} onDone={onDone} />,
    close: () => cubit.close(),
  };
}
