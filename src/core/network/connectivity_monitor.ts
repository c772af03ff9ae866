import type { Connectivity, ConnectivityKind } from '#/platform/connectivity/connectivity';
import type { Cancel } from '#/toolkit/cancel';
import { ChangeNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';
import { delay, startTimer } from '#/toolkit/timers';
import { AppLogger } from '../utils/logger';
import { isOnline } from './is_online';

/** A shorter loss of the network is not worth telling. */
const debounceMs = 2_000;

/** "Still offline" sooner than this looks as if nobody had checked. */
const shortestRecheckMs = 1_800;

/** Whether the device is offline. It starts to watch when it is first asked. */
export class ConnectivityMonitor extends ChangeNotifier {
  readonly #connectivity: Connectivity;
  #isOffline = false;
  #isStarted = false;
  #cancelPending: Cancel = () => {};

  constructor(connectivity: Connectivity) {
    super();
    this.#connectivity = connectivity;
  }

  get isOffline(): boolean {
    this.#ensureStarted();
    return this.#isOffline;
  }

  /** Reads the networks now. True when online. */
  async recheck(): Promise<boolean> {
    this.#ensureStarted();
    try {
      this.#apply(await this.#connectivity.check(), { immediate: true });
    } catch (error) {
      AppLogger.w(`ConnectivityMonitor: could not read connectivity: ${error}`);
    }
    return !this.#isOffline;
  }

  /** For a retry by the user. */
  async recheckForUser(): Promise<boolean> {
    const shortestWait = delay(shortestRecheckMs);
    const isOnline = await this.recheck();
    if (!isOnline) {
      await shortestWait;
    }
    return isOnline;
  }

  #ensureStarted(): void {
    if (this.#isStarted) {
      return;
    }
    this.#isStarted = true;
    this.#connectivity.onChange(
      (kinds) => this.#apply(kinds, { immediate: false }),
      (error) => AppLogger.w(`ConnectivityMonitor: connectivity stream failed: ${error}`),
    );
    void this.recheck();
  }

  #apply(kinds: readonly ConnectivityKind[], { immediate }: { immediate: boolean }): void {
    const isOffline = !isOnline(kinds);
    this.#cancelPending();
    if (!isOffline || immediate) {
      this.#set(isOffline);
    } else if (!this.#isOffline) {
      this.#cancelPending = startTimer(debounceMs, () => this.#set(true));
    }
  }

  #set(isOffline: boolean): void {
    if (isOffline !== this.#isOffline) {
      this.#isOffline = isOffline;
      this.notifyListeners();
    }
  }
}

export const connectivityMonitorToken = token<ConnectivityMonitor>('ConnectivityMonitor');
