import { waitOrAbort } from '../wait_or_abort';
import type { PracticeWallet } from './practice_wallet';

const usualSpeed = 500_000;
const stepMs = 100;
const saveMs = 1_000;

interface ScanOptions {
  readonly target: number;
  /** Of the node. Its error ends the scan. */
  readonly tip: () => Promise<number>;
  /** Blocks a second. */
  readonly speed: () => number | undefined;
  /** Heights, or 0 for a sign of life. */
  readonly onProgress: (height: number) => void;
  readonly signal: AbortSignal;
}

/** Takes the time that the blocks would take, and saves as it goes. */
export async function scanBlocks(
  wallet: PracticeWallet,
  { onProgress, signal, speed: speedNow, target, tip }: ScanOptions,
): Promise<void> {
  let position = wallet.scannedHeight ?? wallet.account.birthHeight;
  let movedAt = performance.now();
  let savedAt = movedAt;
  onProgress(0);
  while (!signal.aborted) {
    const end = Math.min(target, await tip());
    if (end <= position && wallet.scannedHeight !== null) {
      break;
    }
    const speed = speedNow() ?? usualSpeed;
    await waitOrAbort(speed === 0 ? stepMs : Math.min(stepMs, ((end - position) / speed) * 1000), signal);
    const now = performance.now();
    position = Math.max(position, Math.min(end, position + ((now - movedAt) / 1000) * speed));
    movedAt = now;
    if (speed > 0) {
      wallet.scannedHeight = Math.floor(position);
      onProgress(wallet.scannedHeight);
    }
    if (now - savedAt > saveMs) {
      savedAt = now;
      await wallet.save();
    }
  }
  await wallet.save();
}
