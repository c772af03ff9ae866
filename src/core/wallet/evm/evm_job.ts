import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';

export const evmAccountKeyJob: BackgroundJob<Bip39Phrase, Uint8Array> = {
  name: 'evmAccountKey',
  load: async () => (await import('./evm_account_key')).evmAccountKey,
};
