import type { Cancel } from '../cancel';

export interface EdgeInsets {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
}

/** What the system and the person's settings say about the window, in logical pixels. */
export interface ViewMetricsValue {
  readonly safeArea: EdgeInsets;
  readonly keyboardHeight: number;
  readonly textScale: number;
  readonly boldText: boolean;
  readonly reducedMotion: boolean;
}

export interface ViewMetrics {
  readonly value: ViewMetricsValue;
  onChange(listener: (value: ViewMetricsValue) => void): Cancel;
}
