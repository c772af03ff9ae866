/*
 * Holds what the offer shows at one moment: its stage, the provider and the new wallet's coverage.
 * An error can accompany 'offering' as well as 'on'.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { Value } from '#/toolkit/value';
import type { CloudBackupOfferError } from './cloud_backup_offer_error';

export type CloudBackupOfferStatus = 'checking' | 'offering' | 'turningOn' | 'on' | 'skipped';

export class CloudBackupOfferState extends Value<{
  readonly provider: CloudProvider;
  readonly status: CloudBackupOfferStatus;
  /** The backup holds the new wallet, or is about to. */
  readonly walletCovered: boolean;
  readonly error: CloudBackupOfferError | null;
}> {}
