import type { Cancel } from '#/toolkit/cancel';
import type { HostLink } from '../host_link';
import type { ClockReading } from './clock_host';
import type { DeviceClock } from './device_clock';

/** A shorter gap between the two clocks is not worth being called sleep. */
const shortestSleep = 5_000;

/**
 * The host's clocks, readable at once. Between two readings the page counts on by itself, and its own counter
 * may stand still while the machine sleeps: `synchronise` before a long span of time is judged.
 */
export class HostClock implements DeviceClock {
  readonly #link: HostLink;
  readonly #sleepListeners = new Set<() => void>();
  #ahead = Number.NEGATIVE_INFINITY;
  #wallShift = 0;

  private constructor(link: HostLink) {
    this.#link = link;
    link.on('clock.changed', (reading) => this.#apply(reading));
  }

  static async connect(link: HostLink): Promise<HostClock> {
    const clock = new HostClock(link);
    clock.#apply(await link.services.clock.read());
    return clock;
  }

  now(): number {
    return Date.now() + this.#wallShift;
  }

  elapsed(): number {
    return performance.now() + this.#ahead;
  }

  async synchronise(): Promise<void> {
    const reading = await this.#link.services.clock.read();
    if (reading.elapsed - this.elapsed() >= shortestSleep) {
      for (const listener of [...this.#sleepListeners]) {
        listener();
      }
    }
    this.#apply(reading);
  }

  /**
   * Told after the machine slept, while `elapsed` still shows the time at which it fell asleep. Windows tells no
   * sleep here, because the page's counter goes on; its browsers hide the page when the screen goes off.
   */
  onSleep(listener: () => void): Cancel {
    this.#sleepListeners.add(listener);
    return () => this.#sleepListeners.delete(listener);
  }

  #apply(reading: ClockReading): void {
    // A reading is a little old when it arrives. Taking the furthest one keeps `elapsed` from ever going back.
    this.#ahead = Math.max(this.#ahead, reading.elapsed - performance.now());
    this.#wallShift = reading.wallShift;
  }
}
