/*
 * Builds the content of a backup file from an empty payload, so nothing is carried over from an
 * earlier backup. The phrases go in first, the collectors then add their records, and the result
 * is split into plaintext sections and a header that describes them.
 */
import { base64urlnopad } from '@scure/base';
import type { SecureRandom } from '../../crypto/secure_random';
import type { WalletRecord } from '../../registry/wallet_record';
import { CollectContext } from '../collectors/collect_context';
import type { CollectorSet } from '../collectors/collector_set';
import { BackupPayload } from '../format/backup_payload';
import type { NewGenerationHeader } from '../format/generation/generation_header';
import { RecordVersion } from '../format/records/record_version';
import { seedsSection } from '../format/sections/seeds_section';
import type { SeedRecord } from '../format/seeds/seed_record';
import { identityOf, WalletIdentityMap } from '../seeds/wallet_identity_map';
import { writerBuild } from '../sync/writer_build';
import { fileBackupSections } from './file_backup_sections';

interface FileBackupParts {
  readonly collectors: CollectorSet;
  readonly seeds: ReadonlyMap<WalletRecord, SeedRecord>;
  /** Milliseconds since 1970. */
  readonly createdAtMs: number;
  readonly random: SecureRandom;
}

interface FileBackupContent {
  readonly header: NewGenerationHeader;
  /** By name, in the clear: whoever seals them wipes them. */
  readonly sections: ReadonlyMap<string, Uint8Array>;
}

/** Gathers the phrases and all that the app's stores hold. Nothing in it tells two files of one device from others. */
export async function gatherFileBackup({
  collectors,
  createdAtMs,
  random,
  seeds,
}: FileBackupParts): Promise<FileBackupContent> {
  const newId = (prefix: string, length: number) => prefix + base64urlnopad.encode(random(length));
  // Drawn anew for each call. The 9 bytes make 12 characters of base64url without padding; the 16
  // and 12 bytes further down make 22 and 16.
  const devicePseudonym = newId('file_', 9);
  // The header repeats both values, as `lamport` and `devicePseudonym`.
  const version = new RecordVersion(1, devicePseudonym);
  // Knows only the wallets whose seeds were passed in: one that was left out has no identity for
  // the collectors to find.
  const identities = new WalletIdentityMap(
    [...seeds].map(([wallet, { fingerprint }]) => identityOf(wallet, fingerprint)),
  );
  const phrases = seedsSection.advance(
    BackupPayload.empty.sectionOrEmpty(seedsSection),
    [...seeds.values()],
    version,
  );
  const payload = await collectors.advanceAll(
    BackupPayload.empty.withSection(seedsSection.name, phrases),
    new CollectContext(identities),
    version,
  );
  // Uses the registry for files, which lacks the sections for removed seeds and decoys.
  const { descriptors, plaintexts } = await payload.toSealable(fileBackupSections);
  // Made last, because `minWriterBuild` and `sections` depend on the finished payload. The file
  // has no parents: it continues no other generation.
  const header = {
    generationId: newId('gen_', 16),
    parentIds: [],
    keysetId: newId('pwk_', 12),
    writerBuild,
    minWriterBuild: collectors.minWriterBuildFor(payload),
    createdAtMs,
    devicePseudonym,
    platform: 'android',
    lamport: 1,
    sections: descriptors,
  };
  return { header, sections: plaintexts };
}
