import { Value } from '#/toolkit/value';
import type { JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import type { GenerationHeader } from '../format/generation/generation_header';
import { type BackupPauseReason, isPauseReason } from './backup_pause_reason';
import { type DoomedNote, doomedNoteIn } from './doomed_note';
import { textMapIn, textsIn } from './texts_in_json';

interface SyncStateFields {
  /** What generations call this device. It never changes. */
  readonly devicePseudonym: string;
  readonly enabled: boolean;
  /** "icloud" or "drive". */
  readonly provider: string | null;
  /** Which account the backup was last switched on with, without naming it. */
  readonly accountKey: string | null;
  /** The app's, when it last tried. */
  readonly writerBuild: number | null;
  /** The generation that this device last published or took over. */
  readonly lastVerifiedGenerationId: string | null;
  readonly lastVerifiedLamport: number | null;
  readonly lastVerifiedAtMs: number | null;
  readonly lastRemoteCheckAtMs: number | null;
  readonly lastAttemptAtMs: number | null;
  readonly lastErrorKind: string | null;
  readonly lastErrorText: string | null;
  readonly consecutiveFailures: number;
  readonly nextRetryAtMs: number | null;
  readonly pauseReason: BackupPauseReason | null;
  readonly pauseDetail: string | null;
  /** Something changed here since the last publish. */
  readonly dirty: boolean;
  readonly dirtyReasons: readonly string[];
  /** Of what this device held after the last publish, by section. */
  readonly sectionDigests: ReadonlyMap<string, string>;
  readonly remoteGenerationCount: number;
  /** Another device keeps its backup in the same folder under another password. */
  readonly hasOtherPassword: boolean;
  /** Fingerprints of wallets that the next publish takes back into the backup. */
  readonly readmit: readonly string[];
  /** What has to leave the account for good. */
  readonly doomed: DoomedNote | null;
  /** The same once a generation has arrived whose upload may have got no answer. */
  readonly doomedNext: DoomedNote | null;
}

/** For `copyWith`: nothing is wrong (any more). */
export const withoutTrouble = {
  lastErrorKind: null,
  lastErrorText: null,
  consecutiveFailures: 0,
  nextRetryAtMs: null,
  pauseReason: null,
  pauseDetail: null,
} satisfies Partial<SyncStateFields>;

/** For `copyWith`: this device never published. What it will publish is newer than all that it knew before, all the same. */
export const neverVerified = {
  lastVerifiedGenerationId: null,
  lastVerifiedAtMs: null,
} satisfies Partial<SyncStateFields>;

/** For `copyWith`: this device and the account's backup have just come to this generation. */
export function verifiedAs(
  { generationId, lamport }: Pick<GenerationHeader, 'generationId' | 'lamport'>,
  nowMs: number,
) {
  return {
    ...withoutTrouble,
    lastVerifiedGenerationId: generationId,
    lastVerifiedLamport: lamport,
    lastVerifiedAtMs: nowMs,
    lastRemoteCheckAtMs: nowMs,
  } satisfies Partial<SyncStateFields>;
}

/** In the order of the file. */
const fresh: SyncStateFields = {
  devicePseudonym: '',
  enabled: false,
  provider: null,
  accountKey: null,
  writerBuild: null,
  lastVerifiedGenerationId: null,
  lastVerifiedLamport: null,
  lastVerifiedAtMs: null,
  lastRemoteCheckAtMs: null,
  lastAttemptAtMs: null,
  lastErrorKind: null,
  lastErrorText: null,
  consecutiveFailures: 0,
  nextRetryAtMs: null,
  pauseReason: null,
  pauseDetail: null,
  dirty: false,
  dirtyReasons: [],
  sectionDigests: new Map(),
  remoteGenerationCount: 0,
  hasOtherPassword: false,
  readmit: [],
  doomed: null,
  doomedNext: null,
};

/** What this device remembers about its backup in the account. */
export class CloudBackupSyncState extends Value<SyncStateFields> {
  /** The backup is off. */
  constructor(fields: Pick<SyncStateFields, 'devicePseudonym'> & Partial<SyncStateFields>) {
    super({ ...fresh, ...fields });
  }

  /** Throws a `FormatException` for anything but what `toJson` made. */
  static fromJson(json: unknown): CloudBackupSyncState {
    const record = new JsonRecord(json);
    const raw = json as JsonObject;
    return new CloudBackupSyncState({
      devicePseudonym: record.text('devicePseudonym'),
      enabled: raw.enabled === true,
      provider: record.textOrNull('provider'),
      accountKey: record.textOrNull('accountKey'),
      writerBuild: record.integerOrNull('writerBuild'),
      lastVerifiedGenerationId: record.textOrNull('lastVerifiedGenerationId'),
      lastVerifiedLamport: record.integerOrNull('lastVerifiedLamport'),
      lastVerifiedAtMs: record.integerOrNull('lastVerifiedAtMs'),
      lastRemoteCheckAtMs: record.integerOrNull('lastRemoteCheckAtMs'),
      lastAttemptAtMs: record.integerOrNull('lastAttemptAtMs'),
      lastErrorKind: record.textOrNull('lastErrorKind'),
      lastErrorText: record.textOrNull('lastErrorText'),
      consecutiveFailures: record.integerOrNull('consecutiveFailures') ?? 0,
      nextRetryAtMs: record.integerOrNull('nextRetryAtMs'),
      pauseReason: isPauseReason(raw.pauseReason) ? raw.pauseReason : null,
      pauseDetail: record.textOrNull('pauseDetail'),
      dirty: raw.dirty === true,
      dirtyReasons: textsIn(raw.dirtyReasons),
      sectionDigests: textMapIn(raw.sectionDigests),
      remoteGenerationCount: record.integerOrNull('remoteGenerationCount') ?? 0,
      hasOtherPassword: raw.hasOtherPassword === true,
      readmit: textsIn(raw.readmit),
      doomed: doomedNoteIn(raw.doomed),
      doomedNext: doomedNoteIn(raw.doomedNext),
    });
  }

  /** Something changed here that the next publish should have. */
  dirtyFor(reason: string): this {
    return this.copyWith({ dirty: true, dirtyReasons: [...new Set([...this.dirtyReasons, reason])] });
  }

  toJson(): JsonObject {
    const { hasOtherPassword, readmit, sectionDigests } = this;
    const held = Object.entries(this).filter(([, value]) => value !== null);
    return {
      ...Object.fromEntries(held),
      sectionDigests: Object.fromEntries(sectionDigests),
      hasOtherPassword: hasOtherPassword || undefined,
      readmit: readmit.length > 0 ? readmit : undefined,
    };
  }

  override toString(): string {
    const switched = this.enabled ? 'enabled' : 'disabled';
    const paused = this.pauseReason === null ? '' : `, paused ${this.pauseReason}`;
    const verified = this.lastVerifiedGenerationId ?? 'never';
    return `CloudBackupSyncState(${switched}${paused}${this.dirty ? ', dirty' : ''}, verified ${verified})`;
  }
}
