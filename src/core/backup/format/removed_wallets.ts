import { BackupPayload } from './backup_payload';
import { splitScopedId } from './records/scoped_id';
import { removedSeedsSection } from './sections/removed_seeds_section';

/** The fingerprints of the wallets that the user took out of the backup. */
export function removedWalletsOf(payload: BackupPayload): ReadonlySet<string> {
  return removedSeedsSection.fingerprints(payload.sectionOrEmpty(removedSeedsSection));
}

/** Leaves no trace of the wallets, but for the note that they were removed. */
export function withoutWallets(payload: BackupPayload, wallets: ReadonlySet<string>): BackupPayload {
  if (wallets.size === 0) {
    return payload;
  }
  const sections = [...payload.sections].map(([name, set]) => {
    const kept =
      name === removedSeedsSection.name ? set : set.filter(({ id }) => !recordBelongsToWallet(id, wallets));
    return [name, kept] as const;
  });
  return new BackupPayload(new Map(sections), payload.opaque);
}

export function recordBelongsToWallet(id: string, wallets: ReadonlySet<string>): boolean {
  const scoped = splitScopedId(id);
  return wallets.has(id) || (scoped !== null && wallets.has(scoped.wallet));
}
