import { singleKeyFile } from '../accounts/single_key_file';
import { EvmAccount } from './evm_account';
import { evmAccountPath } from './evm_account_path';
import { evmAccountKeyJob } from './evm_job';

export const evmKeyFile = singleKeyFile({
  label: 'Ethereum',
  path: evmAccountPath,
  keyJob: evmAccountKeyJob,
  accountOf: (key) => new EvmAccount(key),
  addressOf: ({ address }) => address,
});
