import { FormatException } from '#/toolkit/format_exception';
import { token } from '#/toolkit/locator';
import type { SecureStorage } from '../../storage/secure_storage';
import { AccountKeyset } from '../format/account_keyset';
import { isJsonMap } from '../format/json/is_json_map';
import { parseBackupJson } from '../format/json/parse_backup_json';
import { currentKeysetKey } from './current_keyset_key';

const ringKey = 'cloud_backup_keyring_v1';

/**
 * The keysets that this device knows: the one that seals what is new, and those that what was sealed before may need.
 * Reads change nothing, and throw for damaged records. It has no lock: whoever uses it does one thing after the other.
 */
export class BackupKeysetStore {
  readonly #storage: Pick<SecureStorage, 'read' | 'write' | 'delete'>;

  constructor(storage: Pick<SecureStorage, 'read' | 'write' | 'delete'>) {
    this.#storage = storage;
  }

  /** The current one. Null: the backup is off. */
  async read(): Promise<AccountKeyset | null> {
    const json = await this.#readJson(currentKeysetKey);
    if (json === undefined) {
      return null;
    }
    if (!isJsonMap(json)) {
      throw new FormatException('keyset record is not an object');
    }
    return AccountKeyset.fromStorageJson(json);
  }

  /** The current one first. */
  async readAll(): Promise<AccountKeyset[]> {
    const current = await this.read();
    const ring = await this.#readRing();
    const others = ring
      .filter(({ keysetId }) => keysetId !== current?.keysetId)
      .sort((a, b) => (a.keysetId < b.keysetId ? -1 : 1));
    return current ? [current, ...others] : others;
  }

  /** Makes it the current one. The one before it stays known. */
  async write(keyset: AccountKeyset): Promise<void> {
    const previous = await this.read();
    if (previous && previous.keysetId !== keyset.keysetId) {
      // First of all: the app may end between two of these steps.
      await this.#addToRing(previous);
    }
    await this.#storage.write(currentKeysetKey, JSON.stringify(keyset.toStorageJson()));
    const ring = await this.#readRing();
    const others = ring.filter(({ keysetId }) => keysetId !== keyset.keysetId);
    if (others.length < ring.length) {
      await this.#writeRing(others);
    }
  }

  async addKnown(keyset: AccountKeyset): Promise<void> {
    const current = await this.read();
    if (current?.keysetId !== keyset.keysetId) {
      await this.#addToRing(keyset);
    }
  }

  /** Forgets all of them. */
  async delete(): Promise<void> {
    await this.#storage.delete(currentKeysetKey);
    await this.#storage.delete(ringKey);
  }

  async #addToRing(keyset: AccountKeyset): Promise<void> {
    const ring = await this.#readRing();
    if (!ring.some(({ keysetId }) => keysetId === keyset.keysetId)) {
      await this.#writeRing([...ring, keyset]);
    }
  }

  async #readRing(): Promise<AccountKeyset[]> {
    const json = await this.#readJson(ringKey, []);
    if (!Array.isArray(json)) {
      throw new FormatException('keyring is not a list');
    }
    return json.filter(isJsonMap).map((record) => AccountKeyset.fromStorageJson(record));
  }

  #writeRing(keysets: readonly AccountKeyset[]): Promise<void> {
    return this.#storage.write(ringKey, JSON.stringify(keysets.map((keyset) => keyset.toStorageJson())));
  }

  async #readJson(key: string, otherwise?: unknown): Promise<unknown> {
    const text = await this.#storage.read(key);
    return text ? parseBackupJson(text) : otherwise;
  }
}

export const backupKeysetStoreToken = token<BackupKeysetStore>('BackupKeysetStore');
