import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { SeedCaptured } from '../seeds/seed_capture_result';
import type { CloudBackupTools } from './cloud_backup_parts';
import { isCaptureDue } from './is_capture_due';
import { isUserTrigger, type SyncTrigger } from './sync_trigger';

type CaptureTools = Pick<
  CloudBackupTools,
  'capture' | 'clock' | 'coverage' | 'onCaptureProgress' | 'registry'
>;

/** Reads the phrases that the backup lacks. Whatever goes wrong with them, the backup goes on with those that it has. */
export async function captureMissing(
  { capture, clock, coverage, onCaptureProgress, registry }: CaptureTools,
  trigger: SyncTrigger,
  { force }: { readonly force: boolean } = { force: false },
): Promise<void> {
  try {
    // There may be more wallets than could be read: those must not count as deleted.
    if (!registry.isDamaged) {
      await coverage.pruneTo(registry.all);
    }
    await capture.dropUnopenable();
    const known = new Map((await coverage.all()).map((wallet) => [wallet.key, wallet]));
    const when = { isUserWaiting: isUserTrigger(trigger), nowMs: clock.now() };
    if (!force && !registry.all.some(({ id }) => isCaptureDue(known.get(id), when))) {
      return;
    }
    const results = [...(await capture.captureAll({ force, onProgress: onCaptureProgress })).values()];
    const captured = results.filter((result) => result instanceof SeedCaptured).length;
    AppLogger.i(`CloudBackup: sync captured ${captured} of ${results.length} pending wallet(s).`);
  } catch (error) {
    AppLogger.w(`CloudBackup: capture during sync failed (${errorType(error)}); publishing what is sealed.`);
  }
}
