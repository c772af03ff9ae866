import type { Cancel } from '../cancel';
import type { ViewMetrics, ViewMetricsValue } from './view_metrics';

export class FakeViewMetrics implements ViewMetrics {
  readonly #listeners = new Set<(value: ViewMetricsValue) => void>();
  #value: ViewMetricsValue = {
    safeArea: { top: 0, right: 0, bottom: 0, left: 0 },
    keyboardHeight: 0,
    textScale: 1,
    boldText: false,
    reducedMotion: false,
  };

  get value(): ViewMetricsValue {
    return this.#value;
  }

  onChange(listener: (value: ViewMetricsValue) => void): Cancel {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  change(changes: Partial<ViewMetricsValue>): void {
    this.#value = { ...this.#value, ...changes };
    for (const listener of [...this.#listeners]) {
      listener(this.#value);
    }
  }
}
