import type { DeviceClock } from '#/platform/clock/device_clock';

const mostEntries = 64;

/** What was asked lately, for a while. The entry that was put first goes first. */
export class TtlCache<Value> {
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  readonly #ttlMs: number;
  readonly #entries = new Map<string, { readonly value: Value; readonly expiresAt: number }>();

  constructor(clock: Pick<DeviceClock, 'elapsed'>, ttlMs: number) {
    this.#clock = clock;
    this.#ttlMs = ttlMs;
  }

  /** What is known, or else what `ask` gives. Failures aren't remembered, and null is asked for each time. */
  async getOrAsk(key: string, ask: () => Promise<Value>): Promise<Value> {
    const known = this.get(key);
    if (known !== null) {
      return known;
    }
    const value = await ask();
    this.put(key, value);
    return value;
  }

  get(key: string): Value | null {
    const entry = this.#entries.get(key);
    if (entry && this.#clock.elapsed() >= entry.expiresAt) {
      this.#entries.delete(key);
      return null;
    }
    return entry?.value ?? null;
  }

  put(key: string, value: Value): void {
    this.#entries.delete(key);
    const [oldest] = this.#entries.keys();
    if (oldest !== undefined && this.#entries.size >= mostEntries) {
      this.#entries.delete(oldest);
    }
    this.#entries.set(key, { value, expiresAt: this.#clock.elapsed() + this.#ttlMs });
  }
}
