/**
 * A step with nothing to do before these classes are written:
 *
 *     backupsIdle: emptyUntil('CloudBackupService'),
 *
 * Once one of them is there, a test fails until the step is filled in, mostly with `late`.
 */
export function emptyUntil(..._classNames: readonly string[]): () => Promise<void> {
  return async () => {};
}
