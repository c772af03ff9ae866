/*
 * Keeps entries in a map that tests can inspect; while `locked` is set, reads and writes reject
 * and the entries stay.
 */
import type { Keyring } from '../storage/system_keyring';

/** A keyring for tests that can be locked. */
export class MemoryKeyring implements Keyring {
  readonly secrets = new Map<string, string>();
  locked = false;
  reads = 0;

  async read(account: string): Promise<string | null> {
    // Counted before the lock is checked, so refused reads count too.
    this.reads++;
    this.#requireOpen();
    return this.secrets.get(account) ?? null;
  }

  async write(account: string, secret: string): Promise<void> {
    this.#requireOpen();
    this.secrets.set(account, secret);
  }

  close(): void {}

  #requireOpen(): void {
    if (this.locked) {
      throw new Error('AccessDenied');
    }
  }
}
