import type { ValueListenable } from '#/toolkit/change_notifier';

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

export type ViewMetrics = ValueListenable<ViewMetricsValue>;
