import { useEffect } from 'react';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { ScreenControl } from '#/platform/screen/screen_control';

/** Keeps the screen on while something goes on that sleep would interrupt. */
export function useKeepAwake(
  screen: Pick<ScreenControl, 'setKeepAwake'>,
  isNeeded: boolean,
  /** For the log. */
  component = 'CloudBackupSettings',
): void {
  useEffect(() => {
    if (!isNeeded) {
      return;
    }
    const keepAwake = (on: boolean) => {
      screen.setKeepAwake(on).catch((error: unknown) => {
        AppLogger.w(`${component}: wakelock toggle failed (${errorType(error)}).`);
      });
    };
    keepAwake(true);
    return () => keepAwake(false);
  }, [screen, isNeeded, component]);
}
