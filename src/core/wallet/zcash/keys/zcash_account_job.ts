/*
 * Describes the account derivation as a background job, whose code is imported only when `load`
 * runs.
 */
import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { ZcashAccountPhrase, ZcashDerivedAccount } from './derive_zcash_account';

export const zcashAccountJob: BackgroundJob<ZcashAccountPhrase, ZcashDerivedAccount> = {
  name: 'zcashAccount',
  load: async () => (await import('./derive_zcash_account')).deriveZcashAccount,
};
