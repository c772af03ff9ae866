import type { FileSystem } from '#/platform/files/file_system';
import { CoinType } from '../coins/coin_type';
import type { WalletRecord } from '../registry/wallet_record';
import type { WalletRegistry } from '../registry/wallet_registry';
import { hasPendingZanoScan } from '../wallet/pending_zano_scan';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { recordOfId } from './record_of_id';

/**
 * Lists wallets from before there was a list, and those that it has lost. Answers their ids. The registry is asked
 * for at the moment of the change: another one may have written the list meanwhile.
 */
export async function listAgain(
  files: FileSystem,
  registryNow: () => WalletRegistry,
  ids: readonly string[],
): Promise<readonly string[]> {
  const found = ids.map(recordOfId).filter((record) => record !== null);
  const records = await Promise.all(
    found
      .toSorted((a, b) => a.createdAt - b.createdAt)
      .map(async (record) => ({ record, restorePending: await isStillRestoring(files, record) })),
  );
  const registry = registryNow();
  // All are listed at once, also when the disk takes none of them.
  await Promise.all(
    records.map(({ record, restorePending }) => {
      const displayName = registry.suggestDisplayName(record.coin);
      return registry.importLegacy(record.copyWith({ displayName, restorePending }));
    }),
  );
  return records.map(({ record }) => record.id);
}

async function isStillRestoring(files: FileSystem, { coin, id }: WalletRecord): Promise<boolean> {
  return coin === CoinType.zano && hasPendingZanoScan(files, defaultWalletFilePath(files, id));
}
