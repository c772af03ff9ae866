import type { Cancel } from '#/platform/cancel';
import { startTimer } from '#/toolkit/timers';
import type { NetworkInfo } from '../network/network_info';

const delayMs = 2_000;

/** Runs `onHandOff` when the device has lost every network but mobile data, unless another comes back at once. */
export function watchForMobileData(networkInfo: NetworkInfo, onHandOff: () => void): void {
  let last: boolean | null = null;
  let cancelTimer: Cancel = () => {};
  networkInfo.isCellularOnly().then(
    (isCellularOnly) => {
      last ??= isCellularOnly;
    },
    // The next change tells.
    () => {},
  );
  networkInfo.cellularOnlyChanges.listen((isCellularOnly) => {
    const previous = last;
    last = isCellularOnly;
    if (previous === null || previous === isCellularOnly) {
      return;
    }
    cancelTimer();
    if (isCellularOnly) {
      cancelTimer = startTimer(delayMs, onHandOff);
    }
  });
}
