import type { SecretStore } from './secret_store';

/** Secrets in memory for tests; `fail` makes single ones unreadable or the whole store unavailable. */
export class FakeSecretStore implements SecretStore {
  readonly secrets: Map<string, string>;
  /** Answers the error that an operation on this key meets, or null to let it pass. */
  fail: (operation: keyof SecretStore, key: string) => Error | null = () => null;

  constructor(secrets: Iterable<readonly [string, string]> = []) {
    this.secrets = new Map(secrets);
  }

  async read(key: string): Promise<string | null> {
    this.#check('read', key);
    return this.secrets.get(key) ?? null;
  }

  async contains(key: string): Promise<boolean> {
    this.#check('contains', key);
    return this.secrets.has(key);
  }

  async keys(): Promise<string[]> {
    this.#check('keys', '');
    return [...this.secrets.keys()];
  }

  async write(key: string, value: string): Promise<void> {
    this.#check('write', key);
    this.secrets.set(key, value);
  }

  async delete(key: string): Promise<void> {
    this.#check('delete', key);
    this.secrets.delete(key);
  }

  #check(operation: keyof SecretStore, key: string): void {
    const error = this.fail(operation, key);
    if (error) {
      throw error;
    }
  }
}
