const windowMs = 240_000;
const fewestSamples = 3;
const newShare = 0.35;

/** The speed of a growing value over the last minutes, smoothed. */
export class SpeedWindow {
  #samples: readonly { readonly value: number; readonly at: number }[] = [];
  #smoothed: number | null = null;

  add(value: number, now: number): void {
    const samples = [...this.#samples, { value, at: now }];
    this.#samples = samples.filter(({ at }, index) => at >= now - windowMs || index >= samples.length - 2);
  }

  /** Forgets the samples, but not the speed that they gave. */
  restart(): void {
    this.#samples = [];
  }

  /** Per second; null while the samples are too few, span less than `shortestMs` or don't rise. */
  measure(shortestMs: number): number | null {
    const [first] = this.#samples;
    const last = this.#samples.at(-1);
    if (!first || !last || this.#samples.length < fewestSamples) {
      return null;
    }
    const [span, rise] = [last.at - first.at, last.value - first.value];
    if (span < shortestMs || rise <= 0) {
      return null;
    }
    const speed = (rise / span) * 1000;
    this.#smoothed = this.#smoothed === null ? speed : newShare * speed + (1 - newShare) * this.#smoothed;
    return this.#smoothed;
  }
}
