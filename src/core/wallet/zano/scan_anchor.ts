import { AppLogger } from '../../utils/logger';
import { SyncingSyncStatus, type SyncStatus } from '../sync_status';

/** Finds out where the current scan began, which the engine doesn't tell. */
export class ScanAnchor {
  #height: number | null = null;

  get height(): number | null {
    return this.#height;
  }

  forget(): void {
    this.#height = null;
  }

  /** `progress` is the engine's, in percent. */
  addTo(status: SyncStatus, progress: number): SyncStatus {
    if (!(status instanceof SyncingSyncStatus) || status.current <= 0 || status.current >= status.target) {
      return status;
    }
    const { current, target } = status;
    if (this.#height !== null && current < this.#height) {
      this.#height = null;
    }
    this.#height ??= derive(current, target, progress);
    return this.#height === null ? status : new SyncingSyncStatus({ current, target, from: this.#height });
  }
}

/** Near its ends the progress is too coarse to tell the start. */
function derive(current: number, target: number, progress: number): number | null {
  if (progress < 10 || progress > 80) {
    return null;
  }
  const share = progress / 100;
  const start = Math.round((current - share * target) / (1 - share));
  if (start <= 0 || start >= current) {
    return null;
  }
  AppLogger.i(
    `ZanoFfiWallet: derived scan start height ${start} from engine progress ${progress}% (wallet=${current} daemon=${target})`,
  );
  return start;
}
