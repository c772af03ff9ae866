/*
 * Turns a payload into a sealed generation, uploads it, and proves by reading it back that the
 * account holds the same bytes and that they open with the keyset. The digest taken before the
 * upload is what the fetched bytes are measured against. A failed proof becomes a
 * `PublishVerificationException`, and that type alone makes the upload be deleted again. Other
 * errors of the read-back reach the caller with the object left in place.
 */
import { base64urlnopad } from '@scure/base';
import type { SecureRandom } from '../../crypto/secure_random';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { AccountKeyset } from '../format/account_keyset';
import { BackupCrypto } from '../format/backup_crypto';
import type { BackupPayload } from '../format/backup_payload';
import { GenerationHeader } from '../format/generation/generation_header';
import { sealGeneration } from '../format/generation/seal_generation';
import { GenerationOpener } from '../format/generation_opener';
import type { BackupGenerationStore, FetchedObject } from '../transport/backup_generation_store';
import { CloudStoreException } from '../transport/cloud_store_exception';
import type { ResolvedBranch } from './branch_resolution';
import type { OnSealed, UploadedGeneration } from './publish_result';
import { PublishVerificationException } from './sync_exceptions';
import { writerBuild } from './writer_build';

interface NewGeneration {
  readonly payload: BackupPayload;
  /** Those that it continues. */
  readonly branches: readonly ResolvedBranch[];
  /** It continues them too, though nobody can read them any more. */
  readonly cutOff?: readonly GenerationHeader[];
  readonly keyset: AccountKeyset;
  readonly lamport: number;
  readonly devicePseudonym: string;
  readonly nowMs: number;
  /** The oldest writer that carries all its records on. */
  readonly minWriterBuild: number;
}

interface Account {
  readonly store: BackupGenerationStore;
  readonly random: SecureRandom;
  /** Called when it is sealed, before anything leaves. */
  readonly onSealed?: OnSealed;
}

/** Seals a backup, uploads it, and reads it back. Throws, and takes it away again, when that gives something else. */
export async function uploadGeneration(
  { branches, cutOff = [], devicePseudonym, keyset, lamport, minWriterBuild, nowMs, payload }: NewGeneration,
  { onSealed = async () => {}, random, store }: Account,
): Promise<UploadedGeneration> {
  const generationId = `gen_${base64urlnopad.encode(random(16))}`;
  const { descriptors, plaintexts } = await payload.toSealable();
  const parents = [...branches.map((branch) => branch.header), ...cutOff];
  let header: GenerationHeader;
  let bytes: Uint8Array;
  try {
    // Sorting gives the same list of parents in whatever order the branches come. The required
    // build is never lower than that of a parent: 1 asked for, with parents at 1 and 2, gives 2.
    header = new GenerationHeader({
      generationId,
      parentIds: parents.map((parent) => parent.generationId).sort(),
      keysetId: keyset.keysetId,
      writerBuild,
      minWriterBuild: Math.max(minWriterBuild, ...parents.map((parent) => parent.minWriterBuild)),
      createdAtMs: nowMs,
      devicePseudonym,
      platform: 'android',
      lamport,
      sections: descriptors,
    });
    const sealed = await sealGeneration({ header, keyset, plaintexts }, random);
    bytes = await sealed.encode();
  } finally {
    // Sealing and encoding are awaited inside the `try`, so the plaintexts are wiped after both
    // have ended, and also when one of them or the header throws.
    for (const plaintext of plaintexts.values()) {
      plaintext.fill(0);
    }
  }
  const digestHex = await BackupCrypto.largeSha256Hex(bytes);
  // Awaited before the upload: when the callback throws, nothing has been sent.
  await onSealed({ header, payload });
  // Outside the `try` below, so a failed upload, such as a conflict over the id, deletes nothing.
  const ref = await store.putImmutable('generation', generationId, bytes, { twFormat: '1' });
  try {
    const fetched = await readBack(store, generationId);
    if ((await BackupCrypto.largeSha256Hex(fetched.bytes)) !== digestHex) {
      throw new PublishVerificationException(generationId, 'read-back bytes differ');
    }
    const opened = await GenerationOpener.open(
      { bytes: fetched.bytes, id: generationId, digest: digestHex },
      [keyset],
    );
    if (opened.verdict !== 'verified') {
      throw new PublishVerificationException(generationId, opened.detail);
    }
    return { header: opened.header, ref, digestHex, payload };
  } catch (error) {
    // A connection that drops during the read-back says nothing about the object, which may be
    // whole, so it stays.
    if (error instanceof PublishVerificationException) {
      await discard(store, generationId);
    }
    throw error;
  }
}

async function readBack(store: BackupGenerationStore, id: string): Promise<FetchedObject> {
  try {
    return await store.fetchByStableId('generation', id);
  } catch (error) {
    // Both kinds tell that the upload didn't hold, and lead to its removal. `offline` or
    // `throttled` keep their own type and don't.
    const isLost =
      error instanceof CloudStoreException && (error.kind === 'corrupt' || error.kind === 'notFound');
    throw isLost ? new PublishVerificationException(id, `read-back: ${error.kind}`) : error;
  }
}

async function discard(store: BackupGenerationStore, id: string): Promise<void> {
  try {
    await store.deleteByStableId('generation', id);
  } catch (error) {
    // Not thrown on, so that the caller still gets the verification error and not the one from the
    // deletion.
    AppLogger.w(
      `CloudBackup: could not remove unverified generation ${id} (${errorType(error)}); it will be ignored as corrupt.`,
    );
  }
}
