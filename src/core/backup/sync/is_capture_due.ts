import type { SeedCoverage } from '../seeds/seed_coverage';

const retryGapMs = 60 * 60 * 1000;

/** Whether a sync should read the wallet's phrase. One that could not be read is left alone for an hour. */
export function isCaptureDue(
  wallet: SeedCoverage | undefined,
  { isUserWaiting, nowMs }: { readonly isUserWaiting: boolean; readonly nowMs: number },
): boolean {
  switch (wallet?.state) {
    case undefined:
    case 'notCaptured':
    case 'deferred':
      return true;
    case 'failed':
    case 'needsPassphrase':
      // Also when the clock was set back.
      return isUserWaiting || Math.abs(nowMs - wallet.updatedAtMs) >= retryGapMs;
    default:
      return false;
  }
}
