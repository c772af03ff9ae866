import type { FileSystem } from '#/platform/files/file_system';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { hasPendingZanoScan, zanoScanPendingMarkerPath } from '../pending_zano_scan';

/**
 * The first scan after a restore. Until it has ended, balances and history would be wrong and are kept back, also when
 * the wallet is closed and opened again.
 */
export class RestoreScan {
  readonly #files: FileSystem;
  readonly #walletPath: string;
  #isPending = false;

  constructor(files: FileSystem, walletPath: string) {
    this.#files = files;
    this.#walletPath = walletPath;
  }

  get isPending(): boolean {
    return this.#isPending;
  }

  async recall(): Promise<void> {
    this.#isPending = await hasPendingZanoScan(this.#files, this.#walletPath);
  }

  async begin(): Promise<void> {
    this.#isPending = true;
    try {
      await this.#files.writeText(zanoScanPendingMarkerPath(this.#walletPath), '1');
    } catch (error) {
      AppLogger.w(
        `ZanoFfiWallet: could not write scan-pending marker (${errorType(error)}); grace falls back to default after a restart`,
      );
    }
  }

  /** Nobody waits for the file to go. */
  end(reason: string): void {
    if (this.#isPending) {
      this.#isPending = false;
      AppLogger.i(`ZanoFfiWallet: post-restore scan pending cleared (${reason})`);
      this.#files
        .delete(zanoScanPendingMarkerPath(this.#walletPath))
        .catch((error) =>
          AppLogger.w(`ZanoFfiWallet: could not delete scan-pending marker (${errorType(error)})`),
        );
    }
  }
}
