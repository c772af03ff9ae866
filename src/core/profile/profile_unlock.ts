import { token } from '#/toolkit/locator';
import type { PinHasher } from '../security/pin_hasher';
import type { SecureStorage } from '../storage/secure_storage';
import { ActiveProfile } from './active_profile';
import type { PinMatch } from './pin_match';
import { ProfileId } from './profile_id';
import { ProfileIndexStore } from './profile_index_store';
import type { ProfileSwitcher } from './profile_switcher';
import { ProfileVault } from './profile_vault';

interface ProfileUnlockParts {
  readonly vault: ProfileVault;
  readonly indexStore: ProfileIndexStore;
  readonly activeProfile: ActiveProfile;
  readonly storage: SecureStorage;
  /** Null: only the loaded profile opens. */
  readonly switcher: ProfileSwitcher | null;
}

/**
 * From an entered PIN to the profile that it opens, in this order: `resolve`, close the open wallet, `load`,
 * `rememberPin`, open the wallet of the profile that is loaded now.
 */
export class ProfileUnlock {
  readonly #vault: ProfileVault;
  readonly #indexStore: ProfileIndexStore;
  readonly #activeProfile: ActiveProfile;
  readonly #storage: SecureStorage;
  readonly #switcher: ProfileSwitcher | null;

  constructor({ vault, indexStore, activeProfile, storage, switcher }: ProfileUnlockParts) {
    this.#vault = vault;
    this.#indexStore = indexStore;
    this.#activeProfile = activeProfile;
    this.#storage = storage;
    this.#switcher = switcher;
  }

  static standalone(hasher: PinHasher, storage: SecureStorage): ProfileUnlock {
    const indexStore = new ProfileIndexStore(storage);
    const activeProfile = new ActiveProfile();
    const vault = new ProfileVault({ storage, hasher, indexStore, activeProfile });
    return new ProfileUnlock({ vault, indexStore, activeProfile, storage, switcher: null });
  }

  get loadedIsReal(): boolean {
    return !this.#activeProfile.isDecoy;
  }

  resolve(pin: string): Promise<PinMatch | null> {
    return this.#vault.resolve(pin);
  }

  /** The switcher is asked for the loaded profile too: a change to another one may be under way. */
  async load(id: ProfileId): Promise<void> {
    if (this.#switcher) {
      await this.#switcher.activate(id);
    } else if (id !== this.#activeProfile.id) {
      throw new Error('no profile switcher: only the loaded profile opens');
    }
  }

  /** The next start of the app loads the profile of this PIN, and biometrics open it. */
  async rememberPin({ slot }: PinMatch): Promise<void> {
    const index = await this.#indexStore.read();
    if (index.lastPinSlot !== slot && index.slots[slot]) {
      await this.#indexStore.write(index.withLastPinSlot(slot));
    }
  }

  async lastPinProfile(): Promise<ProfileId> {
    const { slots, lastPinSlot } = await this.#indexStore.read();
    return slots[lastPinSlot] ?? ProfileId.real;
  }

  biometricsEnabled(id: ProfileId): Promise<boolean> {
    return this.#storage.isBiometricEnabled(this.#vault.biometricKeyId(id));
  }
}

export const profileUnlockToken = token<ProfileUnlock>('ProfileUnlock');
