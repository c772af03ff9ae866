/**
 * The device's encrypted key-value store for secrets. It tells "absent" (null, false) from "unreadable"
 * (a `SecretStoreError`), always: a caller that mistakes one for the other loses the user's money.
 */
export interface SecretStore {
  read(key: string): Promise<string | null>;
  contains(key: string): Promise<boolean>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

export class SecretStoreError extends Error {
  override readonly name = 'SecretStoreError';

  /** `code` is a fixed word such as "AccessDenied" or "Damaged"; the message never quotes a value. */
  constructor(
    readonly code: string,
    message = '',
  ) {
    super(message);
  }
}
