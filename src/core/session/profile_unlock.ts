import { token } from '#/toolkit/locator';
import { ActiveProfile } from '../profile/active_profile';
import type { PinMatch } from '../profile/pin_match';
import type { ProfileId } from '../profile/profile_id';
import { ProfileIndexStore } from '../profile/profile_index_store';
import { ProfileVault } from '../profile/profile_vault';
import type { PinHasher } from '../security/pin_hasher';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import type { ProfileSwitcher } from './profile_switcher';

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
  readonly #parts: ProfileUnlockParts;

  constructor(parts: ProfileUnlockParts) {
    this.#parts = parts;
  }

  static standalone(hasher: PinHasher, storage: SecureStorage): ProfileUnlock {
    const indexStore = new ProfileIndexStore(storage);
    const activeProfile = new ActiveProfile();
    const vault = new ProfileVault({ storage, hasher, indexStore, activeProfile });
    return new ProfileUnlock({ vault, indexStore, activeProfile, storage, switcher: null });
  }

  get loadedId(): ProfileId {
    return this.#parts.activeProfile.id;
  }

  resolve(pin: string): Promise<PinMatch | null> {
    return this.#parts.vault.resolve(pin);
  }

  /** The switcher is asked for the loaded profile too: a change to another one may be under way. */
  async load(id: ProfileId): Promise<void> {
    const { switcher, activeProfile } = this.#parts;
    if (switcher) {
      await switcher.activate(id);
    } else if (id !== activeProfile.id) {
      throw new Error('no profile switcher: only the loaded profile opens');
    }
  }

  /**
   * The next start of the app loads the profile of this PIN, and biometrics open it. Where they open nothing, a full disk
   * keeps no PIN from its wallets: else that would tell a duress PIN from the others.
   */
  async rememberPin({ slot }: PinMatch): Promise<void> {
    try {
      await this.#parts.indexStore.change((index) =>
        index.lastPinSlot !== slot && index.slots[slot] ? index.withLastPinSlot(slot) : index,
      );
    } catch (error) {
      if (await this.biometricsEnabled(await this.lastPinProfile())) {
        throw error;
      }
      AppLogger.w(`Unlock: the last PIN is not remembered (${errorType(error)}).`);
    }
  }

  async lastPinProfile(): Promise<ProfileId> {
    return (await this.#parts.indexStore.read()).lastPinProfile;
  }

  biometricsEnabled(id: ProfileId): Promise<boolean> {
    const { storage, vault } = this.#parts;
    return storage.isBiometricEnabled(vault.biometricKeyId(id));
  }
}

export const profileUnlockToken = token<ProfileUnlock>('ProfileUnlock');
