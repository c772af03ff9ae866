import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { token } from '#/toolkit/locator';

/** What picking a network needs to know of restores from the cloud backup. */
export interface CloudRestoreEntry {
  readonly provider: CloudProvider | null;
  /** The journal of an interrupted restore that had got somewhere; null when there is none. */
  pendingResume(): Promise<object | null>;
}

/** Registered where there is a cloud to restore from. */
export const cloudRestoreEntryToken = token<CloudRestoreEntry>('CloudRestoreEntry');
