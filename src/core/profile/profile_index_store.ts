import { equals } from '#/toolkit/equality';
import { token } from '#/toolkit/locator';
import { Turns } from '#/toolkit/turns';
import type { SecureStorage } from '../storage/secure_storage';
import { parseJsonOrNull } from '../utils/parse_json_or_null';
import { ProfileIndex } from './profile_index';

const indexKey = 'profiles_v1';

export class ProfileIndexStore {
  readonly #storage: Pick<SecureStorage, 'read' | 'write' | 'delete'>;
  readonly #changes = new Turns();

  constructor(storage: Pick<SecureStorage, 'read' | 'write' | 'delete'>) {
    this.#storage = storage;
  }

  /** An unreadable store is an error; a text that is no sound index reads as the initial one. */
  async read(): Promise<ProfileIndex> {
    const text = await this.#storage.read(indexKey);
    return text ? ProfileIndex.fromJson(parseJsonOrNull(text)) : ProfileIndex.initial;
  }

  /**
   * For all but the first index: an unlock and a change of the duress mode may write at the same time, and one must not
   * take back what the other has done. `edit` gives the index itself when there is nothing to change.
   */
  change(edit: (index: ProfileIndex) => ProfileIndex): Promise<void> {
    return this.#changes.take(async () => {
      const index = await this.read();
      const edited = edit(index);
      if (edited !== index) {
        await this.write(edited);
      }
    });
  }

  /** The initial index is what an absent one reads as. To keep it would tell that there once was a decoy profile. */
  write(index: ProfileIndex): Promise<void> {
    return equals(index, ProfileIndex.initial)
      ? this.#storage.delete(indexKey)
      : this.#storage.write(indexKey, JSON.stringify(index));
  }
}

export const profileIndexStoreToken = token<ProfileIndexStore>('ProfileIndexStore');
