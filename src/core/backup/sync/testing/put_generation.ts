/*
 * Makes generations and keysets as another device would and puts them straight into a store,
 * without the sync code. The section descriptors in the header and the plaintexts that are sealed
 * come from one `toSealable` call, so they belong together. A reader without the keyset can't open
 * the generation, so a test usually calls `putKeyset` first.
 */
import { secureRandom } from '../../../crypto/secure_random';
import type { AccountKeyset } from '../../format/account_keyset';
import { BackupPayload } from '../../format/backup_payload';
import { GenerationHeader } from '../../format/generation/generation_header';
import { sealGeneration } from '../../format/generation/seal_generation';
import { canonicalJsonBytes } from '../../format/json/canonical_json';
import type { BackupGenerationStore } from '../../transport/backup_generation_store';

interface TestGeneration {
  readonly id: string;
  readonly parents?: readonly string[];
  readonly lamport?: number;
  readonly payload?: BackupPayload;
  readonly minWriterBuild?: number;
}

/** Seals a backup of another device into the account. */
export async function putGeneration(
  store: Pick<BackupGenerationStore, 'putImmutable'>,
  keyset: AccountKeyset,
  { id, lamport = 1, minWriterBuild = 1, parents = [], payload = BackupPayload.empty }: TestGeneration,
): Promise<void> {
  const { descriptors, plaintexts } = await payload.toSealable();
  // The writer build is at least 2 and never below the minimum: a minimum of 1 gives 2, one of 3
  // gives 3. The counter serves as the creation time too, so a higher counter also looks later.
  const header = new GenerationHeader({
    generationId: id,
    parentIds: parents,
    keysetId: keyset.keysetId,
    writerBuild: Math.max(2, minWriterBuild),
    minWriterBuild,
    createdAtMs: lamport,
    devicePseudonym: 'dev_other',
    platform: 'android',
    lamport,
    sections: descriptors,
  });
  const sealed = await sealGeneration({ header, keyset, plaintexts }, secureRandom);
  await store.putImmutable('generation', id, await sealed.encode());
}

export async function putKeyset(
  store: Pick<BackupGenerationStore, 'putImmutable'>,
  keyset: AccountKeyset,
): Promise<void> {
  await store.putImmutable('keyset', keyset.keysetId, canonicalJsonBytes(keyset.toStorageJson()));
}
