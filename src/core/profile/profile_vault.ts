import { token } from '#/toolkit/locator';
import { secureRandom } from '../crypto/secure_random';
import { PinHasher } from '../security/pin_hasher';
import type { PinSlotName, SecureStorage } from '../storage/secure_storage';
import { ActiveProfile } from './active_profile';
import { PinMatch } from './pin_match';
import { ProfileId } from './profile_id';
import { ProfileIndexStore } from './profile_index_store';

/** Slot 0 has the app PIN. The other two have the duress PINs, or records that no PIN matches. */
const slotNames = ['primary', 's1', 's2'] as const satisfies PinSlotName[];

interface ProfileVaultParts {
  readonly storage: SecureStorage;
  readonly hasher: PinHasher;
  readonly indexStore: ProfileIndexStore;
  readonly activeProfile: ActiveProfile;
}

/**
 * The PINs of all profiles. Nothing about a check may tell whether there are duress PINs: each compares the PIN with
 * three records, whatever the slots hold.
 */
export class ProfileVault {
  readonly #parts: ProfileVaultParts;
  /** Compared with the PIN in place of a missing record. */
  #burnRecord: string | null = null;

  constructor(parts: ProfileVaultParts) {
    this.#parts = parts;
  }

  /** For those who are given no vault. Its loaded profile is always the real one. */
  static standalone(hasher: PinHasher, storage: SecureStorage): ProfileVault {
    const indexStore = new ProfileIndexStore(storage);
    return new ProfileVault({ storage, hasher, indexStore, activeProfile: new ActiveProfile() });
  }

  /** What the PIN opens. This and the next two throw an `AuthException` when no check can run now. */
  resolve(pin: string): Promise<PinMatch | null> {
    return this.#parts.storage.pinAttempts.verify(() => this.#match(pin));
  }

  /** Whether the PIN opens the loaded profile: a duress PIN proves nothing in the real one, nor the other way round. */
  async verifyLoaded(pin: string): Promise<boolean> {
    const match = await this.#parts.storage.pinAttempts.verify(async () => {
      const match = await this.#match(pin);
      return match?.profileId === this.#parts.activeProfile.id ? match : null;
    });
    return match !== null;
  }

  /** The slot that the PIN opens already, for refusing it as a new one. Counts as a failed attempt in any case. */
  async clash(pin: string): Promise<number | null> {
    const match = await this.#parts.storage.pinAttempts.consume(() => this.#match(pin));
    return match?.slot ?? null;
  }

  async writeSlot(slot: number, pin: string): Promise<void> {
    const name = requireSlot(slot);
    await this.#parts.storage.savePinHash(name, await this.#parts.hasher.hash(pin));
  }

  /** From now on no PIN opens the slot. */
  async freeSlot(slot: number): Promise<void> {
    if (slot < 1) {
      throw new RangeError('slot 0 is the app PIN');
    }
    const record = PinHasher.unmatchableRecord(secureRandom);
    await this.#parts.storage.savePinHash(requireSlot(slot), record, { resetBudget: false });
  }

  /** Belongs after the first app PIN: without these records, the storage would show who has a duress PIN. */
  async ensureDummySlots(): Promise<void> {
    for (const slot of [1, 2] as const) {
      if (!(await this.#parts.storage.hasPin(slotNames[slot]))) {
        await this.freeSlot(slot);
      }
    }
  }

  async loadedSlot(): Promise<number | null> {
    return (await this.#parts.indexStore.read()).slotOf(this.#parts.activeProfile.id);
  }

  /** Under which id the secure storage keeps whether the profile opens with biometrics. */
  biometricKeyId(id: ProfileId): string {
    return ProfileId.isReal(id) ? 'primary' : id;
  }

  get loadedProfileId(): ProfileId {
    return this.#parts.activeProfile.id;
  }

  get loadedBiometricKeyId(): string {
    return this.biometricKeyId(this.loadedProfileId);
  }

  /**
   * Its decoys follow: whoever saw a fingerprint button on the lock screen and enters a duress PIN must not read in the
   * settings that there is none.
   */
  async setBiometrics(id: ProfileId, enabled: boolean): Promise<void> {
    const { indexStore, storage } = this.#parts;
    await storage.setBiometricEnabled(this.biometricKeyId(id), enabled);
    const index = await indexStore.read();
    for (const decoyId of index.descendantsOf(id)) {
      await storage.setBiometricEnabled(this.biometricKeyId(decoyId), enabled);
    }
  }

  /**
   * The lowest slot that the PIN opens. Always does all of the work: its duration must not depend on the slots. A slot
   * without a profile can still have a PIN, when the app ended while duress mode was being changed.
   */
  async #match(pin: string): Promise<PinMatch | null> {
    const { indexStore, storage, hasher } = this.#parts;
    const [{ slots }, ...records] = await Promise.all([
      indexStore.read(),
      ...slotNames.map((name) => storage.read(`pin_hash_${name}`)),
    ]);
    this.#burnRecord ??= PinHasher.unmatchableRecord(secureRandom);
    const burnRecord = this.#burnRecord;
    const matches = await Promise.all(records.map((record) => hasher.verify(pin, record || burnRecord)));
    for (const [slot, profileId] of slots.entries()) {
      if (profileId !== null && matches[slot]) {
        return new PinMatch({ slot, profileId });
      }
    }
    return null;
  }
}

function requireSlot(slot: number): PinSlotName {
  const name = slotNames[slot];
  if (!name) {
    throw new RangeError('not a PIN slot');
  }
  return name;
}

export const profileVaultToken = token<ProfileVault>('ProfileVault');
