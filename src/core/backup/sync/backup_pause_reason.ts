const reasons = {
  accountChanged: true,
  authRevoked: true,
  noAccount: true,
  restricted: true,
  /** Of the cloud's folder. */
  wrongPassword: true,
  /** The account no longer holds what this device had put there. */
  remoteDeleted: true,
  /** The account is full. */
  quota: true,
  needsNewerApp: true,
  unsupported: true,
};

/** Why the backup waits for the user. */
export type BackupPauseReason = keyof typeof reasons;

export function isPauseReason(value: unknown): value is BackupPauseReason {
  return typeof value === 'string' && Object.hasOwn(reasons, value);
}
