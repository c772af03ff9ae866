/*
 * Builds the payload of a new generation and hands it to the upload. Publishing merges the
 * branches, then works in the removal marks, captured phrases, names, decoys and app data in that
 * order, and strips the removed wallets at the end. A removal only adds one mark, strips and seals
 * with the keyset it is given. Within a generation one RecordVersion, made of lamport and
 * pseudonym, stamps the changes. The outbox is only read here; the result tells the caller which
 * entries were published and which were dropped.
 */
import type { SecureRandom } from '../../crypto/secure_random';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { AppLogger } from '../../utils/logger';
import type { CollectorSet } from '../collectors/collector_set';
import type { AccountKeyset } from '../format/account_keyset';
import { BackupPayload } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import type { RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import { removedWalletsOf, withoutWallets } from '../format/removed_wallets';
import { removedSeedsSection } from '../format/sections/removed_seeds_section';
import { decoySeedsSection, seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import type { SeedOutbox } from '../seeds/seed_outbox';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import { adjustSeeds } from './adjust_seeds';
import type { ResolvedBranch } from './branch_resolution';
import { type DecoySeeds, emptyDecoyPlan, isEmptyPlan } from './decoy_seeds';
import type { LocalState } from './local_state';
import type { OnSealed, PublishResult, UploadedGeneration } from './publish_result';
import type { SyncBaseline } from './sync_baseline';
import { threeWayAdvance } from './three_way_advance';
import { uploadGeneration } from './upload_generation';

interface BackupPublisherParts {
  readonly store: BackupGenerationStore;
  readonly outbox: SeedOutbox;
  readonly coverage: SeedCoverageStore;
  readonly registry: Pick<WalletRegistry, 'all'>;
  readonly collectors: CollectorSet;
  readonly random: SecureRandom;
  /**
   * Null: there are no decoys to plan for, and the empty plan is used.
   */
  readonly decoys: DecoySeeds | null;
}

interface Publication {
  /** The newest readable generation of each branch. */
  readonly branches: readonly ResolvedBranch[];
  readonly devicePseudonym: string;
  readonly lamport: number;
  readonly nowMs: number;
}

interface DevicePublication extends Publication {
  /** Those that the device holds. The first one seals. */
  readonly keysets: readonly [AccountKeyset, ...AccountKeyset[]];
  readonly local: LocalState;
  readonly baseline: SyncBaseline;
  /** What this device held when it made a generation that may arrive late. */
  readonly sent: SyncBaseline;
  /** Of this device's own, the last ones whose files are damaged. All that they held is published again. */
  readonly cutOff: readonly GenerationHeader[];
  /** Fingerprints of removed wallets that come back. */
  readonly readmit: ReadonlySet<string>;
  /** Called before anything leaves. */
  readonly onSealed: OnSealed;
}

interface Removal extends Publication {
  /** A new one: whoever could open the older generations can't open this one. */
  readonly keyset: AccountKeyset;
  readonly fingerprint: string;
}

/** Makes the next generation of the backup and puts it into the account. Nothing on this device changes. */
export class BackupPublisher {
  readonly #parts: BackupPublisherParts;

  constructor(parts: BackupPublisherParts) {
    this.#parts = parts;
  }

  /** All branches in one, with what this device has news of. */
  async publish(publication: DevicePublication): Promise<PublishResult> {
    const { coverage, decoys, outbox, registry } = this.#parts;
    const { baseline, branches, devicePseudonym, keysets, lamport, readmit } = publication;
    const version = new RecordVersion(lamport, devicePseudonym);
    // A first backup has no branches and starts from an empty payload. A removal refuses that
    // case.
    let payload = await BackupPayload.mergeOrEmpty(branches);
    // Taken before the readmission and used only for the log: 3 marked wallets of which 2 stay
    // removed are reported as "1 added back".
    const marked = removedWalletsOf(payload);
    const removals = payload.sectionOrEmpty(removedSeedsSection);
    payload = payload.withSection(
      removedSeedsSection.name,
      removedSeedsSection.readmitting(removals, readmit, version),
    );
    // Must be read after the readmission. With the earlier marks, the phrase of a wallet that
    // comes back would be filtered out below and its records stripped at the end.
    const removed = removedWalletsOf(payload);

    const { entries, unopenable } = await outbox.openAllWith(keysets);
    // Entries of another kind end up neither among the published nor among the dropped
    // fingerprints, so the result doesn't name them.
    const captured = entries.filter((entry) => entry instanceof SeedRecord);
    const fresh = captured.filter(({ fingerprint }) => !removed.has(fingerprint));
    const publishedOutboxFingerprints = new Set(fresh.map(({ fingerprint }) => fingerprint));
    // The seeds as merged, before the fresh ones go in: withHeldNames needs the names that the
    // backup has had so far.
    const seeds = payload.sectionOrEmpty(seedsSection);
    const withFresh = seedsSection.advance(seeds, withHeldNames(fresh, seeds), version, { removed });
    // Also of the fresh ones: a wallet may have got another name since its phrase was read.
    const adjusted = await adjustSeeds(withFresh, {
      baseline,
      coverage,
      fresh: publishedOutboxFingerprints,
      wallets: registry.all,
    });
    // Advances withFresh and not seeds, which would lose the phrases just added.
    payload = payload.withSection(seedsSection.name, seedsSection.advance(withFresh, adjusted, version));

    const decoyPlan = (await decoys?.plan(keysets)) ?? emptyDecoyPlan;
    // An empty plan leaves the section as the merge made it, and doesn't add one that wasn't
    // there.
    if (!isEmptyPlan(decoyPlan)) {
      const held = payload.sectionOrEmpty(decoySeedsSection);
      payload = payload.withSection(
        decoySeedsSection.name,
        decoySeedsSection.advance(held, decoyPlan, version),
      );
    }

    // Stripping comes after the app data, because the records of this device may still include
    // some of a removed wallet and would bring them back.
    payload = withoutWallets(await this.#withAppData(payload, publication, version), removed);
    const uploaded = await this.#upload(payload, publication, keysets[0], publication.onSealed);
    // Together with fresh this covers all that was captured. Of 3 phrases, one of them of a
    // removed wallet, 2 are published and 1 is dropped, and the caller learns of both groups.
    const dropped = captured.filter(({ fingerprint }) => removed.has(fingerprint));
    const { header, ref } = uploaded;
    const counts = [
      `lamport ${lamport}, ${ref.sizeBytes} B, ${branches.length} parent(s), ${fresh.length} outbox record(s)`,
      ...(dropped.length > 0 ? [`${dropped.length} dropped as removed`] : []),
      ...(marked.size > removed.size ? [`${marked.size - removed.size} added back`] : []),
    ];
    AppLogger.i(`CloudBackup: published generation ${header.generationId} (${counts.join(', ')}).`);
    // Entries that no keyset opened are passed on as a mere number. They are in neither set of
    // fingerprints.
    return {
      ...uploaded,
      publishedOutboxFingerprints,
      droppedOutboxFingerprints: new Set(dropped.map(({ fingerprint }) => fingerprint)),
      unopenableOutboxEntries: unopenable.length,
      decoyPlan,
    };
  }

  /** The backup without one wallet, for good. */
  async publishRemoval(removal: Removal): Promise<UploadedGeneration> {
    const { branches, devicePseudonym, fingerprint, keyset, lamport, nowMs } = removal;
    if (branches.length === 0) {
      throw new RangeError('a removal needs a readable backup to remove from');
    }
    const version = new RecordVersion(lamport, devicePseudonym);
    const merged = await BackupPayload.merge(branches);
    // The mark stays in the payload. Without it, a device that still has the phrase in its outbox
    // would publish the wallet again, since publish drops only what is marked.
    const marks = removedSeedsSection.adding(
      merged.sectionOrEmpty(removedSeedsSection),
      fingerprint,
      version,
      nowMs,
    );
    const marked = merged.withSection(removedSeedsSection.name, marks);
    const removed = removedWalletsOf(marked);
    const payload = withoutWallets(marked, removed);
    const uploaded = await this.#upload(payload, removal, keyset);
    AppLogger.i(
      `CloudBackup: published removal generation ${uploaded.header.generationId} (lamport ${lamport}, ` +
        `keyset ${keyset.keysetId}, ${removed.size} removed wallet(s)).`,
    );
    return uploaded;
  }

  /**
   * Brings the section of each collector up to date with the records collected earlier. It works
   * on LocalState alone and reads no store, so later changes aren't in this generation.
   */
  async #withAppData(
    payload: BackupPayload,
    { baseline, local, sent }: DevicePublication,
    version: RecordVersion,
  ): Promise<BackupPayload> {
    // The context belongs to the same local state as the sections, and owns has to judge the
    // records by that one.
    const { context, sections } = local;
    let next = payload;
    for (const collector of this.#parts.collectors.collectors) {
      const { name } = collector.codec;
      // Takes the current records from payload and not from next. That is the same as long as each
      // collector has a section name of its own, since a round replaces just that section.
      const set = await threeWayAdvance({
        baseline,
        sent,
        current: payload.sectionOrEmpty(collector.codec),
        local: sections.get(name) ?? new Map(),
        owns: (record) => collector.owns(record, context),
        section: name,
        version,
      });
      next = next.withSection(name, set);
    }
    return next;
  }

  #upload(
    payload: BackupPayload,
    publication: Publication,
    keyset: AccountKeyset,
    onSealed?: OnSealed,
  ): Promise<UploadedGeneration> {
    const { collectors, random, store } = this.#parts;
    // The payload and keyset follow the spread and so can't be overridden by it. The minimum build
    // is worked out from the final payload, after stripping.
    return uploadGeneration(
      { ...publication, payload, keyset, minWriterBuild: collectors.minWriterBuildFor(payload) },
      { store, random, onSealed },
    );
  }
}

/** What a wallet is called in the backup may be newer than what it was called when its phrase was read. */
function withHeldNames(fresh: readonly SeedRecord[], seeds: RecordSet): SeedRecord[] {
  const entries = seedsSection.entries(seeds).filter((entry) => entry instanceof SeedRecord);
  // The name and nameSetByUser are taken from the same entry, so they can't contradict each other.
  // If the backup has "Savings" and the captured phrase "Wallet 1", "Savings" stays; a wallet new
  // to the backup keeps its own.
  const held = new Map(entries.map((seed) => [seed.fingerprint, seed]));
  return fresh.map((seed) => {
    const { displayName, nameSetByUser } = held.get(seed.fingerprint) ?? seed;
    return seed.copyWith({ displayName, nameSetByUser });
  });
}
