import type { Cancel } from '#/toolkit/cancel';
import type { Connectivity, ConnectivityKind } from './connectivity';
import type { ConnectivityHost } from './connectivity_host';

/** The app puts up with a loss of two seconds: its end must be seen within them. */
const betweenReadings = 1_000;

/** A computer tells no one when its networks change, so the host is asked again while someone listens. */
export class HostConnectivity implements Connectivity {
  readonly #host: ConnectivityHost;
  #last: string | null = null;
  /** Of all readings. A change that only `check` saw may be undone by a listener's next reading, which it must hear. */
  #changes = 0;

  constructor(host: ConnectivityHost) {
    this.#host = host;
  }

  async check(): Promise<ConnectivityKind[]> {
    const kinds = await this.#host.check();
    if (kinds.join() !== this.#last) {
      this.#last = kinds.join();
      this.#changes += 1;
    }
    return kinds;
  }

  onChange(listener: (kinds: ConnectivityKind[]) => void, onError?: (error: unknown) => void): Cancel {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let cancelled = false;
    let failed = false;
    let known = 0;
    const read = async () => {
      let kinds: ConnectivityKind[] | null = null;
      try {
        kinds = await this.check();
        failed = false;
      } catch (error) {
        if (!cancelled && !failed) {
          onError?.(error);
        }
        failed = true;
      }
      if (cancelled) {
        return;
      }
      timer = setTimeout(read, betweenReadings);
      if (kinds && known !== this.#changes) {
        known = this.#changes;
        listener(kinds);
      }
    };
    void read();
    return () => {
      cancelled = true;
      clearTimeout(timer);
    };
  }
}
