import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../../bip39/bip32_private_key';
import type { SolanaAccountPhrase } from './solana_keys';

const keys = () => import('./solana_keys');

export const solanaAddressOfJob: BackgroundJob<SolanaAccountPhrase, string> = {
  name: 'solanaAddressOf',
  load: async () => (await keys()).solanaAddressOf,
};

export const solanaAddressesOfJob: BackgroundJob<Bip39Phrase, string[]> = {
  name: 'solanaAddressesOf',
  load: async () => (await keys()).solanaAddressesOf,
};
