import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import type { NetworkInfo } from '../network/network_info';

const delayMs = 2_000;

/** Runs `onHandOff` when the device has lost every network but mobile data, unless another comes back at once. */
export function watchForMobileData(networkInfo: NetworkInfo, onHandOff: () => void): void {
  let isFirst = true;
  let cancelTimer: Cancel = () => {};
  networkInfo.cellularOnlyChanges.listen((isCellularOnly) => {
    cancelTimer();
    if (isCellularOnly && !isFirst) {
      cancelTimer = startTimer(delayMs, onHandOff);
    }
    isFirst = false;
  });
}
