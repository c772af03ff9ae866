import type { RecordData } from '../format/records/record_set';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';

export interface ImportContext {
  readonly identities: WalletIdentityMap;
  /**
   * What `collect` answered for this section before the backup was made or fetched. Whatever was changed here since then
   * stays as it is, and the report's `changedIds` name it. Without this the records take the place of what is here.
   */
  readonly collected?: RecordData;
}
