import type { Preferences } from '#/platform/preferences/preferences';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';
import { ProfileId } from './profile_id';
import { ProfileKeyPolicy } from './profile_key_policy';

/**
 * The preferences as one profile sees them: callers use the plain keys. The view of the loaded profile asks for the
 * profile at every access, so whoever holds it follows each change. Work that has to end in the profile where it
 * began takes `view(activeProfile.id)` before it waits. A key that `storedKeys` doesn't list is refused.
 */
export class ProfilePreferences implements AppPreferences {
  readonly #store: Preferences;
  readonly #profileId: () => ProfileId;

  constructor(store: Preferences, profileId: () => ProfileId) {
    this.#store = store;
    this.#profileId = profileId;
  }

  view(id: ProfileId): ProfilePreferences {
    return new ProfilePreferences(this.#store, () => id);
  }

  /** The decoy profiles that have stored something. */
  get decoys(): readonly ProfileId[] {
    const { decoyPrefix } = ProfileKeyPolicy;
    const ids = [...this.#store.getKeys()]
      .filter((key) => key.startsWith(decoyPrefix))
      .map((key) => key.slice(decoyPrefix.length).replace(/\..*/, ''));
    return [...new Set(ids)].filter(ProfileId.isDecoy);
  }

  addListener(listener: () => void): Cancel {
    return this.#store.addListener(listener);
  }

  containsKey(key: StoredKey): boolean {
    return this.#store.containsKey(this.#k(key));
  }

  getKeys(): Set<string> {
    const id = this.#profileId();
    const stored = [...this.#store.getKeys()];
    if (ProfileId.isReal(id)) {
      return new Set(stored.filter((key) => !key.startsWith(ProfileKeyPolicy.decoyPrefix)));
    }
    const prefix = ProfileKeyPolicy.profilePrefix(id);
    const own = stored.filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length));
    return new Set([...own, ...stored.filter(ProfileKeyPolicy.isDeviceKey)]);
  }

  getBool(key: StoredKey): boolean | null {
    return this.#store.getBool(this.#k(key));
  }

  getInt(key: StoredKey): number | null {
    return this.#store.getInt(this.#k(key));
  }

  getDouble(key: StoredKey): number | null {
    return this.#store.getDouble(this.#k(key));
  }

  getString(key: StoredKey): string | null {
    return this.#store.getString(this.#k(key));
  }

  getStringList(key: StoredKey): string[] | null {
    return this.#store.getStringList(this.#k(key));
  }

  setBool(key: StoredKey, value: boolean): Promise<void> {
    return this.#store.setBool(this.#k(key), value);
  }

  setInt(key: StoredKey, value: number): Promise<void> {
    return this.#store.setInt(this.#k(key), value);
  }

  setDouble(key: StoredKey, value: number): Promise<void> {
    return this.#store.setDouble(this.#k(key), value);
  }

  setString(key: StoredKey, value: string): Promise<void> {
    return this.#store.setString(this.#k(key), value);
  }

  setStringList(key: StoredKey, value: readonly string[]): Promise<void> {
    return this.#store.setStringList(this.#k(key), value);
  }

  remove(key: StoredKey): Promise<void> {
    return this.#store.remove(this.#k(key));
  }

  /** Forgets all that a decoy profile has stored. What the profiles share stays. */
  async purge(id: ProfileId): Promise<void> {
    if (ProfileId.isReal(id)) {
      throw new RangeError('the real profile is never purged');
    }
    const prefix = ProfileKeyPolicy.profilePrefix(id);
    for (const key of this.#store.getKeys()) {
      if (key.startsWith(prefix)) {
        await this.#store.remove(key);
      }
    }
    // What an earlier try could remove in memory only, goes from the disk with the next write.
    await this.#store.remove(`${prefix}wallet_registry_v1`);
  }

  #k(key: StoredKey): string {
    return ProfileKeyPolicy.storageKey(key, this.#profileId());
  }
}

export const profilePreferencesToken = token<ProfilePreferences>('ProfilePreferences');

/** The same instance for every service that needn't know about profiles. */
export const preferencesToken = token<AppPreferences>('Preferences');
