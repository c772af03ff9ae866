import type { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndex } from '#/core/profile/profile_index';
import type { ProfileIndexStore } from '#/core/profile/profile_index_store';
import type { ProfileVault } from '#/core/profile/profile_vault';
import type { SecureStorage } from '#/core/storage/secure_storage';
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
  readonly indexStore: ProfileIndexStore;
  readonly storage: SecureStorage;
  readonly vault: ProfileVault;
}

/** The index comes last, and with it all takes effect. When a step fails, everything is as before. */
export async function letPinOpen({ indexStore, storage, vault }: Stores, opening: Opening): Promise<void> {
  const { close, decoyId, open, ownerId, pin, slot, turnOffBiometrics } = opening;
  const ownerFlag = vault.biometricKeyId(ownerId);
  const wasOn = await storage.isBiometricEnabled(ownerFlag);
  const isTurnedOff = wasOn && turnOffBiometrics;
  try {
    if (isTurnedOff) {
      await storage.setBiometricEnabled(ownerFlag, false);
    }
    await storage.setBiometricEnabled(vault.biometricKeyId(decoyId), wasOn && !turnOffBiometrics);
    await vault.writeSlot(slot, pin);
    await indexStore.change(open);
  } catch (error) {
    // What failed may have got through.
    await tryDuressStep('the PIN slot was not taken back', () => indexStore.change(close));
    await freeSlots(vault, [slot]);
    if (isTurnedOff) {
      await tryDuressStep('biometrics not put back', () => storage.setBiometricEnabled(ownerFlag, true));
    }
    throw error;
  }
}
