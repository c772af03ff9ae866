import { pathKeyFile } from '../../accounts/path_key_file';
import { solanaAddressOfJob } from './solana_keys_job';
import { SolanaPath } from './solana_path';

export const solanaKeyFile = pathKeyFile({
  chain: 'solana',
  label: 'Solana',
  entry: 'path',
  paths: SolanaPath,
  firstAddressJob: solanaAddressOfJob,
});
