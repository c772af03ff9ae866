import type { FileSystem } from '#/platform/files/file_system';
import { letPageDraw } from '#/toolkit/let_page_draw';
import { sameData } from '../collectors/same_data';
import type { GenerationHeader } from '../format/generation/generation_header';
import type { RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import { splitScopedId } from '../format/records/scoped_id';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { ResolvedBranch } from './branch_resolution';
import { digestsOfData } from './digests_of_data';
import type { GenerationDag } from './generation_dag';
import type { LocalState } from './local_state';
import type { LostSections } from './lost_sections';
import { type RecordDigests, SyncBaseline } from './sync_baseline';
import { SyncBaselineStore } from './sync_baseline_store';
import { walletNamesIn, walletNamesSection } from './wallet_names';

interface KeeperParts {
  readonly files: FileSystem;
  /** The backup's. */
  readonly folder: string;
  readonly losses: LostSections;
}

interface History {
  readonly branches: readonly ResolvedBranch[];
  readonly dag: GenerationDag;
  readonly local: LocalState;
  /** The pseudonym of this device. */
  readonly device: string;
}

/**
 * Knows what this device and the backup last agreed on, also when a sync broke off: an upload may have arrived without an
 * answer, and some of what another device sent may already stand here. Taken for changes of this device, such records
 * would undo what the user typed on the others since.
 */
export class BaselineKeeper {
  readonly #agreed: SyncBaselineStore;
  /** What this device held when it made a generation that may not have arrived. */
  readonly #sent: SyncBaselineStore;
  /** The records that were about to be written here. */
  readonly #arriving: SyncBaselineStore;
  readonly #losses: LostSections;

  constructor({ files, folder, losses }: KeeperParts) {
    this.#agreed = new SyncBaselineStore(files, folder);
    this.#sent = new SyncBaselineStore(files, `${folder}/sent`);
    this.#arriving = new SyncBaselineStore(files, `${folder}/arriving`);
    this.#losses = losses;
  }

  read(): Promise<SyncBaseline> {
    return this.#agreed.read();
  }

  /**
   * What this device held when it made the last generation of which it isn't known whether it arrived. Whatever is made now
   * must be newer: of the same age both would have the same rights in a merge.
   */
  readSent(): Promise<SyncBaseline> {
    return this.#sent.read();
  }

  /** The same as `read`, after a look at what may have broken off. */
  async recover({ branches, dag, device, local }: History): Promise<SyncBaseline> {
    const sent = await this.#sent.read();
    const { generationId: sentId } = sent;
    if (sentId !== null && dag.isIn(sentId, branches)) {
      await this.#agreed.write(sent);
      await this.#sent.clear();
    } else if (sentId !== null) {
      await this.#agreed.write(withSuperseded(await this.#agreed.read(), sent, { branches, dag, device }));
    }
    const arriving = await this.#arriving.read();
    if (arriving.sections.size > 0) {
      await this.#agreed.write(withWritten(await this.#agreed.read(), arriving, local));
      await this.#arriving.clear();
    }
    const lost = this.#losses.names;
    if (lost.size > 0) {
      await this.#agreed.forgetSections(lost);
      // It may still turn out to have arrived, and is what both agreed on then.
      await this.#sent.forgetSections(lost);
      await this.#losses.forget();
    }
    return withoutReturned(await this.#agreed.read(), local.context.identities);
  }

  /** To be called before a generation leaves that was made of this state. */
  async noteSent(
    { context, sections }: LocalState,
    { generationId, lamport }: Pick<GenerationHeader, 'generationId' | 'lamport'>,
  ): Promise<void> {
    const digests = new Map<string, RecordDigests>();
    for (const [section, records] of sections) {
      digests.set(section, await digestsOfData(records));
    }
    const walletIds = walletIdsIn(context.identities);
    await this.#sent.write(new SyncBaseline({ generationId, lamport, sections: digests, walletIds }));
  }

  /** To be called before these sections of the backup are written into the stores. */
  async noteArriving(sets: ReadonlyMap<string, RecordSet>, local: LocalState | null): Promise<void> {
    const digests = new Map<string, RecordDigests>();
    for (const [section, { live }] of sets) {
      const held = local?.sections.get(section);
      const news = live.filter(({ data, id }) => !sameData(data, held?.get(id) ?? null));
      if (news.length > 0) {
        digests.set(section, await digestsOfData(new Map(news.map(({ data, id }) => [id, data]))));
      }
      await letPageDraw();
    }
    if (digests.size > 0) {
      await this.#arriving.write(new SyncBaseline({ generationId: null, sections: digests }));
    }
  }

  async settle(baseline: SyncBaseline): Promise<void> {
    await this.#agreed.write(baseline);
    // In this order: what arrived belongs on top of what was sent.
    await this.#sent.clear();
    await this.#arriving.clear();
  }

  async clear(): Promise<void> {
    await this.settle(SyncBaseline.empty);
    await this.#agreed.clear();
  }
}

export function walletIdsIn({ byFingerprint }: WalletIdentityMap): ReadonlyMap<string, string> {
  return new Map([...byFingerprint].map(([fingerprint, { localId }]) => [fingerprint, localId]));
}

/** A wallet that was deleted here took its data along. When it is back, nothing of that may count as deleted by the user. */
function withoutReturned(agreed: SyncBaseline, { byFingerprint }: WalletIdentityMap): SyncBaseline {
  const returned = new Set(
    [...agreed.walletIds].flatMap(([fingerprint, before]) =>
      (byFingerprint.get(fingerprint)?.localId ?? before) === before ? [] : fingerprint,
    ),
  );
  if (returned.size === 0) {
    return agreed;
  }
  const kept = [...agreed.sections].map(([section, digests]) => {
    const others = [...digests].filter(([id]) => !returned.has(splitScopedId(id)?.wallet ?? id));
    return [section, section === walletNamesSection ? digests : new Map(others)] as const;
  });
  return agreed.copyWith({ sections: new Map(kept) });
}

/** Those of the arriving records that this device holds by now. */
function withWritten(agreed: SyncBaseline, arriving: SyncBaseline, { sections }: LocalState): SyncBaseline {
  const merged = new Map(agreed.sections);
  for (const [section, digests] of arriving.sections) {
    const held = sections.get(section);
    const written = [...digests].filter(([id]) => arriving.sawUnchanged(section, id, held?.get(id) ?? null));
    merged.set(section, new Map([...(merged.get(section) ?? []), ...written]));
  }
  return agreed.copyWith({ sections: merged });
}

/**
 * Where backups in between have gone, nobody can say whether the sent one arrived. Either way a record that was changed by a
 * later one is newer than what this device had sent, and one that is as it was sent is what both agreed on. Of two devices
 * that wrote at once the order decides by which every merge chooses.
 */
function withSuperseded(
  agreed: SyncBaseline,
  sent: SyncBaseline,
  { branches, dag, device }: Omit<History, 'local'>,
): SyncBaseline {
  const isCut = branches.some(({ header }) =>
    [...dag.ancestorsOf(header.generationId)].some((id) => dag.missingParents.has(id)),
  );
  const { lamport } = sent;
  if (!isCut || lamport === null) {
    return agreed;
  }
  const version = new RecordVersion(lamport, device);
  const merged = new Map(agreed.sections);
  for (const [section, digests] of sent.sections) {
    const sets = branches.flatMap(({ payload }) =>
      section === walletNamesSection ? walletNamesIn(payload) : (payload.sections.get(section) ?? []),
    );
    const isKnown = (id: string) =>
      sets.some(({ records }) => {
        const record = records.get(id);
        return (
          record && (record.version.compareTo(version) > 0 || sent.sawUnchanged(section, id, record.data))
        );
      });
    const superseded = [...digests].filter(([id]) => isKnown(id));
    merged.set(section, new Map([...(merged.get(section) ?? []), ...superseded]));
  }
  return agreed.copyWith({ sections: merged });
}
