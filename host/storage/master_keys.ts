import { createHash, randomBytes } from 'node:crypto';
import { join } from 'node:path';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import type { HostEnvironment, HostLog } from '../services/host_service';
import { EntryFile } from './entry_file';
import type { Keyring } from './system_keyring';

type StoreEnvironment = Pick<HostEnvironment, 'dataFolder' | 'hold' | 'log'>;

/**
 * The keys that seal all others. A key lies in the system's keyring or, on a machine without one, in a file;
 * its reference says which, and names the key by its fingerprint. So a wrong key is never mistaken for the
 * right one, and data folders on one machine keep apart. No key is ever deleted or replaced.
 */
export class MasterKeys {
  readonly #keyring: Keyring;
  readonly #file: EntryFile<string>;
  readonly #log: HostLog;
  readonly #now: () => number;
  readonly #known = new Map<string, Buffer>();
  #refusal: { readonly error: SecretStoreError; readonly until: number } | null = null;

  constructor(environment: StoreEnvironment, keyring: Keyring, now = () => performance.now()) {
    this.#keyring = keyring;
    this.#file = new EntryFile(join(environment.dataFolder, 'master_keys.entries'), environment);
    this.#log = environment.log;
    this.#now = now;
  }

  async get(reference: string): Promise<Buffer> {
    const known = this.#known.get(reference);
    if (known) {
      return known;
    }
    const [place, id = ''] = reference.split(':');
    const text = place === 'keyring' ? await this.#askKeyring(id) : (await this.#file.load()).get(id);
    const key = Buffer.from(text ?? '', 'base64');
    if (fingerprint(key) !== id) {
      throw new SecretStoreError(
        'KeyMissing',
        `the master key is missing from the ${place}: it was reset, or the data comes from another machine`,
      );
    }
    this.#known.set(reference, key);
    return key;
  }

  /**
   * Makes a key for a store in which nothing is sealed, and answers its reference once it is durable. A key
   * known from before would not do: the keyring may have lost it since.
   */
  async provide(): Promise<string> {
    const key = randomBytes(32);
    const id = fingerprint(key);
    const reference = `${await this.#keep(id, key.toString('base64'))}:${id}`;
    this.#known.set(reference, key);
    return reference;
  }

  async #keep(id: string, text: string): Promise<'keyring' | 'file'> {
    try {
      await this.#keyring.write(id, text);
      return 'keyring';
    } catch (error) {
      this.#log.warn(
        `Secure storage: the system's keyring can't be used (${(error as Error).message}). ` +
          'The master key is kept in a file that only this user can read.',
      );
    }
    const keys = await this.#file.load();
    await this.#file.save(keys.set(id, text));
    return 'file';
  }

  /** A refusal stands for a moment, so that a burst of reads shows the user one unlock dialog, not twenty. */
  async #askKeyring(id: string): Promise<string | null> {
    if (this.#refusal && this.#now() < this.#refusal.until) {
      throw this.#refusal.error;
    }
    try {
      return await this.#keyring.read(id);
    } catch (error) {
      const reason = `the system's keyring can't be read: ${(error as Error).message}`;
      this.#refusal = {
        error: new SecretStoreError('KeyringUnavailable', reason),
        until: this.#now() + 5_000,
      };
      throw this.#refusal.error;
    }
  }
}

function fingerprint(key: Uint8Array): string {
  return createHash('sha256').update(key).digest('hex').slice(0, 32);
}
