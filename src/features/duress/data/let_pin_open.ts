import type { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndex } from '#/core/profile/profile_index';
import type { ProfileIndexStore } from '#/core/profile/profile_index_store';
import type { ProfileVault } from '#/core/profile/profile_vault';
import type { SecureStorage } from '#/core/storage/secure_storage';
import type { DecoyChanges } from './decoy_changes';
import { freeSlots } from './free_slots';
import { tryDuressStep } from './try_duress_step';

interface Opening {
  readonly pin: string;
  /** A free one. */
  readonly slot: number;
  readonly decoyId: ProfileId;
  /** The profile from which this is done. */
  readonly ownerId: ProfileId;
  /** For both profiles. Otherwise the decoy opens with biometrics if its owner does. */
  readonly turnOffBiometrics: boolean;
  /** Lets the slot open the decoy, and takes that back. */
  readonly open: (index: ProfileIndex) => ProfileIndex;
  readonly close: (index: ProfileIndex) => ProfileIndex;
}

interface Stores {
  readonly changes: Pick<DecoyChanges, 'note'>;
  readonly indexStore: ProfileIndexStore;
  readonly storage: SecureStorage;
  readonly vault: ProfileVault;
}

/**
 * The index comes last, and with it all takes effect. When a step fails or the app ends, everything is as before; the
 * owner's biometrics when the change has ended, or at the next start.
 */
export async function letPinOpen(stores: Stores, opening: Opening): Promise<void> {
  const { changes, indexStore, storage, vault } = stores;
  const { close, decoyId, open, ownerId, pin, slot, turnOffBiometrics } = opening;
  const ownerFlag = vault.biometricKeyId(ownerId);
  const wasOn = await storage.isBiometricEnabled(ownerFlag);
  try {
    if (wasOn && turnOffBiometrics) {
      const nothingToErase = { isWholeProfile: false, walletIds: [] };
      await changes.note([{ ...nothingToErase, profileId: decoyId, biometricsOf: ownerId }]);
      await storage.setBiometricEnabled(ownerFlag, false);
    }
    await storage.setBiometricEnabled(vault.biometricKeyId(decoyId), wasOn && !turnOffBiometrics);
    await vault.writeSlot(slot, pin);
    await indexStore.change(open);
  } catch (error) {
    // What failed may have got through.
    await tryDuressStep('the PIN slot was not taken back', () => indexStore.change(close));
    await freeSlots(vault, [slot]);
    throw error;
  }
}
