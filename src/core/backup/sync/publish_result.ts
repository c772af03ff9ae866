import type { BackupPayload } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import type { DecoyPublishPlan } from './decoy_seeds';

/** A generation that lies in the account and was read back from there. */
export interface UploadedGeneration {
  readonly header: GenerationHeader;
  readonly ref: RemoteObjectRef;
  readonly digestHex: string;
  readonly payload: BackupPayload;
}

export type OnSealed = (sealed: Pick<UploadedGeneration, 'header' | 'payload'>) => Promise<void>;

export interface PublishResult extends UploadedGeneration {
  /** Fingerprints of the phrases that came from the outbox. */
  readonly publishedOutboxFingerprints: ReadonlySet<string>;
  /** Those that were left out because the user took their wallets out of the backup. */
  readonly droppedOutboxFingerprints: ReadonlySet<string>;
  /** How many phrases in the outbox nothing opens. */
  readonly unopenableOutboxEntries: number;
  readonly decoyPlan: DecoyPublishPlan;
}
