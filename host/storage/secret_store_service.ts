import { join } from 'node:path';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import type { SecretStoreHost } from '#/platform/secret_store/secret_store_host';
import { Turns } from '#/toolkit/turns';
import type { HostEnvironment, HostService } from '../services/host_service';
import { EntryFile } from './entry_file';
import { MasterKeys } from './master_keys';
import { openSecret, type SealedSecret, sealSecret } from './secret_cipher';
import { createSystemKeyring, type Keyring } from './system_keyring';

export const secretsFile = 'secrets.entries';

export function createSecretStoreService(
  environment: HostEnvironment,
  keyring: Keyring = createSystemKeyring(),
): HostService<SecretStoreHost> {
  const vault = new SecretVault(environment, keyring);
  // A failure is met again by the first read; here it is logged, once for each start.
  vault.prepare().catch((error) => environment.log.warn(`Secure storage: ${error.message}`));
  return {
    connect: () => ({
      read: (key) => vault.read(key),
      contains: (key) => vault.contains(key),
      keys: () => vault.keys(),
      write: (key, value) => vault.write(key, value),
      delete: (key) => vault.delete(key),
    }),
    async close() {
      const patience = setTimeout(() => keyring.close(), 2_000);
      await vault.settled();
      clearTimeout(patience);
    },
  };
}

type Secrets = ReadonlyMap<string, SealedSecret>;

/** Calls take effect one after the other, in the order in which they were made. */
class SecretVault {
  readonly #file: EntryFile<SealedSecret>;
  readonly #keys: MasterKeys;
  /** What lies on the disk; null when that has to be read first. */
  #secrets: Secrets | null = null;
  readonly #turns = new Turns();

  constructor(environment: HostEnvironment, keyring: Keyring) {
    this.#file = new EntryFile(join(environment.dataFolder, secretsFile), environment);
    this.#keys = new MasterKeys(environment, keyring);
  }

  /** Fetches the master key while the page is still loading. */
  prepare(): Promise<void> {
    return this.#inTurn(async (secrets) => {
      const master = masterOf(secrets);
      if (master) {
        await this.#keys.get(master);
      }
    });
  }

  read(name: string): Promise<string | null> {
    return this.#inTurn(async (secrets) => {
      const secret = secrets.get(name);
      if (!secret) {
        return null;
      }
      const masterKey = await this.#keys.get(secret.master);
      try {
        return openSecret(name, secret, masterKey);
      } catch {
        throw new SecretStoreError('Damaged', 'the stored value is damaged');
      }
    });
  }

  contains(name: string): Promise<boolean> {
    return this.#inTurn(async (secrets) => secrets.has(name));
  }

  keys(): Promise<string[]> {
    return this.#inTurn(async (secrets) => [...secrets.keys()]);
  }

  write(name: string, value: string): Promise<void> {
    return this.#inTurn(async (secrets) => {
      // A new master key comes only where no value depends on another: while the keyring is locked, a write
      // fails rather than to part the store between two keys.
      const master = masterOf(secrets) ?? (await this.#keys.provide());
      const secret = sealSecret(name, value, master, await this.#keys.get(master));
      await this.#save(new Map(secrets).set(name, secret));
    });
  }

  delete(name: string): Promise<void> {
    return this.#inTurn(async (secrets) => {
      const rest = new Map(secrets);
      if (rest.delete(name)) {
        await this.#save(rest);
      }
    });
  }

  settled(): Promise<void> {
    return this.#turns.settled();
  }

  #inTurn<T>(work: (secrets: Secrets) => Promise<T>): Promise<T> {
    return this.#turns.take(async () => {
      try {
        this.#secrets ??= await this.#file.load();
        return await work(this.#secrets);
      } catch (error) {
        throw error instanceof SecretStoreError ? error : systemError(error as NodeJS.ErrnoException);
      }
    });
  }

  async #save(secrets: Secrets): Promise<void> {
    // A save that fails at its very end may have happened all the same: then the disk knows.
    this.#secrets = null;
    await this.#file.save(secrets);
    this.#secrets = secrets;
  }
}

/** All values are sealed with the same key. */
function masterOf(secrets: Secrets): string | null {
  for (const { master } of secrets.values()) {
    return master;
  }
  return null;
}

function systemError({ code, message }: NodeJS.ErrnoException): SecretStoreError {
  return new SecretStoreError(code ?? 'Failed', message);
}
