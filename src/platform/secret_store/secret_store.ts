/**
 * The device's encrypted key-value store for secrets. It tells "absent" (null, false) from "unreadable"
 * (a `SecretStoreError`), always: a caller that mistakes one for the other loses the user's money.
 * Calls take effect in the order in which they were made. A change is durable when its promise resolves. When
 * it rejects, the old value is whole; only a disk that failed at the very end may hold the new one instead, and
 * a read tells which.
 */
export interface SecretStore {
  read(key: string): Promise<string | null>;
  contains(key: string): Promise<boolean>;
  /** Of all secrets. Like `contains` it needs no secret to be readable. */
  keys(): Promise<string[]>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

export class SecretStoreError extends Error {
  override readonly name = 'SecretStoreError';

  /**
   * `code` is "KeyringUnavailable" (locked or gone; it may come back), "KeyMissing" (the keyring or file
   * answered without the master key: it was reset, or the data was copied from another machine), "Damaged", or
   * the system's own code, such as "ENOSPC". The message never quotes a value.
   */
  constructor(
    readonly code: string,
    message = '',
  ) {
    super(message);
  }
}
