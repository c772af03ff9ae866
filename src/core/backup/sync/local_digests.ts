import { letPageDraw } from '#/toolkit/let_page_draw';
import type { WalletRecord } from '../../registry/wallet_record';
import { BackupCrypto } from '../format/backup_crypto';
import { canonicalJson, canonicalJsonBytes } from '../format/json/canonical_json';
import type { RecordData } from '../format/records/record_set';
import { utf8Bytes } from '../format/utf8_bytes';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';

/** Reads one section's records from the stores of this device. */
interface LocalSection<Context> {
  readonly codec: { readonly name: string };
  collect(context: Context): Promise<RecordData>;
}

interface LocalWallets {
  readonly coverage: Pick<SeedCoverageStore, 'all' | 'archivedFingerprints'>;
  readonly records: readonly WalletRecord[];
}

/** By section, and for the wallets by "wallets". */
export type LocalDigests = ReadonlyMap<string, string>;

/** What this device holds now. Whatever differs from the digests of the last sync is news for the backup. */
export async function collectLocalDigests<Context>(
  { collectors }: { readonly collectors: readonly LocalSection<Context>[] },
  context: Context,
  wallets: LocalWallets | null = null,
): Promise<LocalDigests> {
  const digests = new Map<string, string>();
  for (const collector of collectors) {
    digests.set(collector.codec.name, await digestOfRecords(await collector.collect(context)));
  }
  if (wallets) {
    digests.set('wallets', await digestOfWallets(wallets));
  }
  return digests;
}

/** The names of those that are new, gone or different. */
export function changedSections(before: LocalDigests, now: LocalDigests): ReadonlySet<string> {
  const names = [...before.keys(), ...now.keys()];
  return new Set(names.filter((name) => before.get(name) !== now.get(name)));
}

/** Of their canonical JSON, which is written in pieces: thousands of notes at once would hold up the page. */
async function digestOfRecords(records: RecordData): Promise<string> {
  const members: string[] = [];
  for (const id of [...records.keys()].sort()) {
    members.push(`${canonicalJson(id)}:${canonicalJson(records.get(id))}`);
    await letPageDraw();
  }
  return BackupCrypto.largeSha256Hex(utf8Bytes(`{${members.join(',')}}`));
}

async function digestOfWallets({ coverage, records }: LocalWallets): Promise<string> {
  const known = new Map((await coverage.all()).map(({ fingerprint, key }) => [key, fingerprint]));
  const wallets = records.flatMap(({ displayName, id, nameSetByUser }) => {
    const fingerprint = known.get(id);
    return fingerprint ? [[fingerprint, { n: displayName, u: nameSetByUser }] as const] : [];
  });
  const archived = [...(await coverage.archivedFingerprints())].sort();
  return BackupCrypto.sha256Hex(canonicalJsonBytes({ wallets: new Map(wallets), archived }));
}
