import type { BackupGenerationStore } from './backup_generation_store';
import { CloudAccountStatus } from './cloud_account_status';
import type { CloudProvider } from './cloud_provider';
import { CloudStoreException } from './cloud_store_exception';

/** For devices without a cloud. */
export class UnsupportedBackupGenerationStore implements BackupGenerationStore {
  readonly supportsHeadHint = false;
  readonly putImmutable = refuse;
  readonly listAll = refuse;
  readonly fetchByStableId = refuse;
  readonly deleteByStableId = refuse;
  readonly writeHeadHint = refuse;
  readonly authorize = reportUnsupported;
  readonly accountStatus = reportUnsupported;

  constructor(readonly provider: CloudProvider = 'icloud') {}

  async readHeadHint(): Promise<null> {
    return null;
  }
}

async function reportUnsupported(): Promise<CloudAccountStatus> {
  return new CloudAccountStatus({
    provider: 'icloud',
    status: 'unsupported',
    accountId: null,
    accountLabel: null,
  });
}

async function refuse(): Promise<never> {
  throw new CloudStoreException('unsupported', 'cloud backup is not available on this device');
}
