import type { DeviceClock } from '#/platform/clock/device_clock';

/** Services that have failed, and are left alone for a while. */
export class RestingServices<Service> {
  readonly #clock: DeviceClock;
  readonly #restMs: number;
  readonly #until = new Map<Service, number>();

  constructor(clock: DeviceClock, restMs: number) {
    this.#clock = clock;
    this.#restMs = restMs;
  }

  has(service: Service): boolean {
    return this.#clock.elapsed() < (this.#until.get(service) ?? Number.NEGATIVE_INFINITY);
  }

  /** Its rest begins now. */
  add(service: Service): void {
    this.#until.set(service, this.#clock.elapsed() + this.#restMs);
  }
}
