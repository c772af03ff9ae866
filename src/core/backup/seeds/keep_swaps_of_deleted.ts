import { sl } from '#/toolkit/locator';
import { initSwapHistory } from '../../swaps/init_swap_history';
import { type SwapHistoryStore, swapHistoryStoreToken } from '../../swaps/swap_history_store';
import { isBackupThere } from '../is_backup_there';
import type { SeedCoverageStore } from './seed_coverage_store';

/** Nobody who has no backup waits for its code to load. */
export default async function keepSwapsOfDeleted(walletId: string): Promise<void> {
  if (await isBackupThere()) {
    const [{ initSeedCapture }, { seedCoverageStoreToken }] = await Promise.all([
      import('./init_seed_capture'),
      import('./seed_coverage_store'),
    ]);
    sl.registerOnce(initSeedCapture);
    sl.registerOnce(initSwapHistory);
    await keepSwapsOf(walletId, sl.get(swapHistoryStoreToken), sl.get(seedCoverageStoreToken));
  }
}

/**
 * For a wallet that was deleted. Its swaps go by its fingerprint from now on, as on the user's other devices: it may come back
 * from the backup while one is under way.
 */
export async function keepSwapsOf(
  walletId: string,
  history: SwapHistoryStore,
  coverage: Pick<SeedCoverageStore, 'forWallet'>,
): Promise<void> {
  const fingerprint = (await coverage.forWallet(walletId))?.fingerprint;
  const swaps = history.read(walletId);
  if (fingerprint && swaps.length > 0) {
    await history.upsert(...swaps.map((swap) => swap.copyWith({ walletId: fingerprint })));
  }
}
