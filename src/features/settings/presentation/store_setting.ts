import type { StorageLosses } from '#/core/storage/storage_losses';
import { AppLogger } from '#/core/utils/logger';
import { StorageMessages } from '#/l10n/storage_messages';

/** A setting that the disk refuses counts until the app ends, which the user is told. Never rejects. */
export async function storeSetting(
  write: Promise<void>,
  losses: Pick<StorageLosses, 'report'>,
): Promise<void> {
  try {
    await write;
  } catch (error) {
    AppLogger.e('Settings: a setting could not be stored', error);
    losses.report(StorageMessages.notSaved);
  }
}
