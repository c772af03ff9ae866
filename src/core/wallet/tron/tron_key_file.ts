import { singleKeyFile } from '../accounts/single_key_file';
import { TronAccount } from './tron_account';
import { tronAccountPath } from './tron_account_path';
import { tronAccountKeyJob } from './tron_job';

export const tronKeyFile = singleKeyFile({
  label: 'TRON',
  path: tronAccountPath,
  keyJob: tronAccountKeyJob,
  accountOf: (key) => new TronAccount(key),
  addressOf: ({ base58 }) => base58,
});
