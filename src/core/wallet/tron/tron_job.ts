import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';

export const tronAccountKeyJob: BackgroundJob<Bip39Phrase, Uint8Array> = {
  name: 'tronAccountKey',
  load: async () => (await import('./tron_account_key')).tronAccountKey,
};
