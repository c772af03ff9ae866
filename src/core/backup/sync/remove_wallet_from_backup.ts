import { AppLogger } from '../../utils/logger';
import { CloudStoreException } from '../transport/cloud_store_exception';
import type { CloudBackupTools } from './cloud_backup_parts';
import { verifiedAs } from './cloud_backup_sync_state';
import { newKeyset, uploadKeyset } from './ensure_keyset';
import { followRemovals } from './follow_removals';
import { indexedUpload } from './publish_backup';
import { readAccount, requireBackupOn, requireSameAccount } from './read_account';
import { BackupReadOnlyException } from './sync_exceptions';
import { writeHeadHint } from './write_head_hint';

/**
 * Takes a wallet out of the backup for good: a new generation without it, under a key that opens none of the older ones,
 * and those go. What else was changed on this device is left to the next sync.
 */
export async function removeWalletFromBackup(tools: CloudBackupTools, fingerprint: string): Promise<void> {
  const { baselines, clock, doomed, index, keysets, publisher, states, store } = tools;
  await requireBackupOn(tools);
  await requireSameAccount(tools);
  const { resolution, snapshot } = await readAccount(tools);
  const { branches, needsNewerApp, unreadable } = resolution;
  if (needsNewerApp !== null) {
    throw new BackupReadOnlyException(needsNewerApp);
  }
  if (branches.length === 0) {
    throw new CloudStoreException('notFound', 'no readable backup to remove from');
  }
  const keyset = newKeyset(tools);
  try {
    await uploadKeyset(tools, keyset);
    const { devicePseudonym, lastVerifiedLamport } = await states.read();
    const sent = await baselines.readSent();
    const uploaded = await publisher.publishRemoval({
      branches,
      devicePseudonym,
      fingerprint,
      keyset,
      lamport: snapshot.dag.lamportAfter(lastVerifiedLamport, sent.lamport),
      nowMs: clock.now(),
    });
    const { header, payload, ref } = uploaded;
    const { generationId } = header;
    const { generationRefs, keysetRefs, unreadableKeysets } = snapshot;
    // What another device has just uploaded may come late, or before its keyset. It goes when a sync has replaced it.
    const late = unreadable.filter(({ verdict }) => verdict === 'missingKeyset' || verdict === 'unfetched');
    const kept = new Set(
      late.length > 0 ? [...late.map(({ generationId: id }) => id), ...unreadableKeysets] : [],
    );
    const old = {
      generations: [...generationRefs.keys()].filter((id) => !kept.has(id)),
      keysets: [...keysetRefs.keys()].filter((id) => !kept.has(id)),
    };
    await doomed.note({ successorId: generationId, ...old });
    await doomed.sweep({
      generations: [...generationRefs.values(), ref],
      keysets: [...keysetRefs.values()],
    });

    // The old ones stay known here, though not in the account: a device that is lost by now may have uploaded other phrases
    // under them, and what comes late with the removed one can only be replaced once it was read.
    await keysets.write(keyset);
    await index.clear();
    await index.put(indexedUpload(uploaded));
    await followRemovals(tools, payload, generationId);
    const nowMs = clock.now();
    await states.update((state) =>
      state.dirtyFor('removal').copyWith({ ...verifiedAs(header, nowMs), remoteGenerationCount: 1 }),
    );
    await writeHeadHint(store, header);
    AppLogger.i(
      `CloudBackup: permanently removed a wallet; epoch ${keyset.keysetId}, ` +
        `${old.generations.length} generation(s) and ${old.keysets.length} keyset(s) replaced.`,
    );
  } finally {
    keyset.destroy();
  }
}
