/*
 * Publishes one generation that continues the resolved branches, then brings the device's records,
 * its local data and the older objects of the account in line with it. The steps run strictly one
 * after another and no error is caught, so a failure leaves out everything after it. The
 * bookkeeping relies on the result of the publisher, which was read back from the account.
 * Cleaning up comes last, when the new generation is already on record.
 */
import { AppLogger } from '../../utils/logger';
import type { AccountKeyset } from '../format/account_keyset';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedOutbox } from '../seeds/seed_outbox';
import { applyLocally } from './apply_locally';
import type { BranchResolution } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import { verifiedAs } from './cloud_backup_sync_state';
import { collectGarbage } from './collect_garbage';
import { cutOffGenerations } from './cut_off_generations';
import { decoysIn } from './decoy_seeds';
import { planRemovals } from './finish_removals';
import { followRemovals } from './follow_removals';
import { IndexedGeneration } from './indexed_generation';
import type { LocalState } from './local_state';
import type { UploadedGeneration } from './publish_result';
import type { RemoteSnapshot } from './remote_snapshot';
import { writeHeadHint } from './write_head_hint';

interface NewBackup {
  readonly resolution: BranchResolution;
  readonly snapshot: RemoteSnapshot;
  readonly keysets: readonly [AccountKeyset, ...AccountKeyset[]];
  readonly local: LocalState;
}

/** Continues the backup with what this device has news of, and brings the device to the same state. */
export async function publishBackup(
  tools: CloudBackupTools,
  { keysets, local, resolution, snapshot }: NewBackup,
): Promise<void> {
  const { baselines, clock, coverage, decoys, doomed, index, outbox, publisher, states, store } = tools;
  const { devicePseudonym, lastVerifiedLamport, readmit } = await states.read();
  const { branches } = resolution;
  const { dag, generationRefs } = snapshot;
  // Taken from the snapshot, so the generation published below is not in it and has to be added
  // wherever the full list is needed.
  const listed = [...generationRefs.values()];
  const baseline = await baselines.recover({ branches, dag, device: devicePseudonym, local });
  // An earlier run may have noted a generation as sent and ended before the state was updated. Its
  // lamport therefore counts below beside the last verified one.
  const sent = await baselines.readSent();
  const result = await publisher.publish({
    branches,
    devicePseudonym,
    keysets,
    local,
    baseline,
    sent,
    cutOff: await cutOffGenerations(tools, { device: devicePseudonym, resolution, snapshot }),
    lamport: dag.lamportAfter(lastVerifiedLamport, sent.lamport),
    nowMs: clock.now(),
    readmit: new Set(readmit),
    // What is noted here stays on record if publishing fails afterwards, so a later run can find
    // it through readSent.
    onSealed: async (sealed) => {
      await baselines.noteSent(local, sealed.header);
      await planRemovals(tools, { ...sealed, branches, dag, generations: listed });
    },
  });
  const { decoyPlan, header, payload } = result;
  const { generationId } = header;
  await index.put(indexedUpload(result));

  // Read from the payload and not from the local state, so it names what the generation really
  // holds. Only live records count as published.
  const held = payload.sectionOrEmpty(seedsSection).live.map(({ id }) => id);
  await coverage.markPublished(held, generationId, clock.now());
  // Entries leave the outbox only now, so a failed publish keeps them for the next attempt. Those
  // that could not be opened are merely counted and logged below.
  for (const done of [result.publishedOutboxFingerprints, result.droppedOutboxFingerprints]) {
    for (const fingerprint of done) {
      await outbox.remove(SeedOutbox.entryIdFor(fingerprint));
    }
  }
  await decoys?.published(decoyPlan, generationId, decoysIn(payload));
  await followRemovals(tools, payload, generationId);
  const { digests } = await applyLocally(tools, { payload, generationId, local });

  const nowMs = clock.now();
  const { reasons } = tools;
  // The reasons are read inside the update, so a change that came in during the upload keeps the
  // state dirty. With 4 listed generations the count becomes 5, before any garbage is collected.
  await states.update((state) =>
    state.copyWith({
      ...verifiedAs(header, nowMs),
      dirty: reasons.sinceLook.length > 0,
      dirtyReasons: reasons.sinceLook,
      sectionDigests: digests,
      remoteGenerationCount: listed.length + 1,
      readmit: [],
    }),
  );
  const { size } = local.context.walletsWithoutFingerprint;
  if (size > 0) {
    AppLogger.w(
      `CloudBackup: ${size} wallet(s) have no fingerprint yet; their per-wallet data is not in ${generationId}.`,
    );
  }
  if (result.unopenableOutboxEntries > 0) {
    AppLogger.w(
      `CloudBackup: ${result.unopenableOutboxEntries} outbox entr(ies) are sealed under a keyset this device no longer holds.`,
    );
  }
  await doomed.confirm(new Set([generationId]));
  // The new generation is added to the list, as the sweep would otherwise get the account as it
  // was before the upload.
  await doomed.sweep({ generations: [...listed, result.ref], keysets: [] });
  await writeHeadHint(store, header);
  await collectGarbage(tools, generationId);
}

/**
 * The digest is the one that came with the upload, not the one in the listing, and the verdict
 * needs no judging because the generation was already read back.
 */
export function indexedUpload({ digestHex, header, ref }: UploadedGeneration): IndexedGeneration {
  const { sizeBytes, serverModifiedAtMs } = ref;
  return new IndexedGeneration({
    generationId: header.generationId,
    digest: digestHex,
    verdict: 'verified',
    header,
    sizeBytes,
    serverModifiedAtMs,
  });
}
