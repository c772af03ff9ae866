/*
 * Stands in for the real offer until check has loaded it, then passes build and close on to it.
 * Before that, build gives null.
 */
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { CloudBackupOffer } from '#/features/onboarding/presentation/cloud_backup_offer';

/** Loads the backup's code only when there is a new wallet to back up. */
export class LateCloudBackupOffer implements CloudBackupOffer {
  #offer: CloudBackupOffer | null = null;
  #isClosed = false;

  async check(): Promise<boolean> {
    try {
      const { newCloudBackupOffer } = await import('./new_cloud_backup_offer');
      // If close ran during the import, it found no offer to close, so one made now would stay
      // open.
      if (this.#isClosed) {
        return false;
      }
      this.#offer = newCloudBackupOffer();
      return await this.#offer.check();
    } catch (error) {
      AppLogger.w(`CloudBackupOffer: not offered (${errorType(error)}).`);
      return false;
    }
  }

  build(onDone: () => void) {
    return this.#offer?.build(onDone) ?? null;
  }

  close(): void {
    this.#isClosed = true;
    this.#offer?.close();
  }
}
