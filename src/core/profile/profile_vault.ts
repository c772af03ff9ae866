import { token } from '#/toolkit/locator';
import { type SecureRandom, secureRandom } from '../crypto/secure_random';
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
  readonly random?: SecureRandom;
}

/**
 * The PINs of all profiles. Nothing about a check may tell whether there are duress PINs: each compares the PIN with
 * three records, whatever the slots hold.
 */
export class ProfileVault {
  readonly #storage: SecureStorage;
  readonly #hasher: PinHasher;
  readonly #indexStore: ProfileIndexStore;
  readonly #activeProfile: ActiveProfile;
  readonly #random: SecureRandom;
  /** Compared with the PIN in place of a missing record. */
  #burnRecord: string | null = null;

  constructor({ storage, hasher, indexStore, activeProfile, random = secureRandom }: ProfileVaultParts) {
    this.#storage = storage;
    this.#hasher = hasher;
    this.#indexStore = indexStore;
    this.#activeProfile = activeProfile;
    this.#random = random;
  }

  /** For those who are given no vault. Its loaded profile is always the real one. */
  static standalone(hasher: PinHasher, storage: SecureStorage): ProfileVault {
    const indexStore = new ProfileIndexStore(storage);
    return new ProfileVault({ storage, hasher, indexStore, activeProfile: new ActiveProfile() });
  }

  /** What the PIN opens. This and the next two throw an `AuthException` when no check can run now. */
  resolve(pin: string): Promise<PinMatch | null> {
    return this.#storage.pinAttempts.verify(async () => {
      const slot = await this.#matchingSlot(pin);
      if (slot === null) {
        return null;
      }
      const profileId = (await this.#indexStore.read()).slots[slot];
      return profileId ? new PinMatch({ slot, profileId }) : null;
    });
  }

  /** Whether the PIN opens the loaded profile: a duress PIN proves nothing in the real one, nor the other way round. */
  async verifyLoaded(pin: string): Promise<boolean> {
    const match = await this.#storage.pinAttempts.verify(async () => {
      const [loaded, matching] = await Promise.all([this.loadedSlot(), this.#matchingSlot(pin)]);
      return matching !== null && matching === loaded ? matching : null;
    });
    return match !== null;
  }

  /** The slot that the PIN opens already, for refusing it as a new one. Counts as a failed attempt in any case. */
  clash(pin: string): Promise<number | null> {
    return this.#storage.pinAttempts.consume(() => this.#matchingSlot(pin));
  }

  async writeSlot(slot: number, pin: string): Promise<void> {
    const name = requireSlot(slot);
    await this.#storage.savePinHash(name, await this.#hasher.hash(pin));
  }

  /** From now on no PIN opens the slot. */
  async freeSlot(slot: number): Promise<void> {
    if (slot < 1) {
      throw new RangeError('slot 0 is the app PIN');
    }
    const record = PinHasher.unmatchableRecord(this.#random);
    await this.#storage.savePinHash(requireSlot(slot), record, { resetBudget: false });
  }

  /** Belongs after the first app PIN: without these records, the storage would show who has a duress PIN. */
  async ensureDummySlots(): Promise<void> {
    for (const slot of [1, 2] as const) {
      if (!(await this.#storage.hasPin(slotNames[slot]))) {
        await this.freeSlot(slot);
      }
    }
  }

  async loadedSlot(): Promise<number | null> {
    return (await this.#indexStore.read()).slotOf(this.#activeProfile.id);
  }

  /** Under which id the secure storage keeps whether the profile opens with biometrics. */
  biometricKeyId(id: ProfileId): string {
    return ProfileId.isReal(id) ? 'primary' : id;
  }

  get loadedBiometricKeyId(): string {
    return this.biometricKeyId(this.#activeProfile.id);
  }

  /** The lowest slot that the PIN opens. Always does all of the work: its duration must not depend on the slots. */
  async #matchingSlot(pin: string): Promise<number | null> {
    const records = await Promise.all(slotNames.map((name) => this.#storage.read(`pin_hash_${name}`)));
    this.#burnRecord ??= PinHasher.unmatchableRecord(this.#random);
    const burnRecord = this.#burnRecord;
    const matches = await Promise.all(
      records.map((record) => this.#hasher.verify(pin, record || burnRecord)),
    );
    const slot = matches.indexOf(true);
    return slot < 0 ? null : slot;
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
