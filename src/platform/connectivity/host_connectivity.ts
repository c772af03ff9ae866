import type { Cancel } from '../cancel';
import type { Connectivity, ConnectivityKind } from './connectivity';
import type { ConnectivityHost } from './connectivity_host';

const betweenReadings = 2_000;

/** A computer tells no one when its networks change, so the host is asked again while someone listens. */
export class HostConnectivity implements Connectivity {
  readonly #host: ConnectivityHost;

  constructor(host: ConnectivityHost) {
    this.#host = host;
  }

  check(): Promise<ConnectivityKind[]> {
    return this.#host.check();
  }

  onChange(listener: (kinds: ConnectivityKind[]) => void, onError?: (error: unknown) => void): Cancel {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let cancelled = false;
    let failed = false;
    let known: string | null = null;
    const read = async () => {
      let kinds: ConnectivityKind[] | null = null;
      try {
        kinds = await this.#host.check();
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
      if (kinds && kinds.join() !== known) {
        known = kinds.join();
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
