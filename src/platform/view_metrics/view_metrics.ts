import type { ValueListenable } from '#/toolkit/change_notifier';

export interface EdgeInsets {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
}

/** What the system lays over the window, in logical pixels. */
export interface ViewMetricsValue {
  readonly safeArea: EdgeInsets;
  readonly keyboardHeight: number;
}

export type ViewMetrics = ValueListenable<ViewMetricsValue>;
