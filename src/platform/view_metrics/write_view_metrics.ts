import type { ViewMetricsValue } from './view_metrics';

/** Makes the metrics readable for style sheets, as custom properties of the root element. */
export function writeViewMetrics({ safeArea, keyboardHeight }: ViewMetricsValue): void {
  const root = document.documentElement;
  root.style.setProperty('--safe-top', `${safeArea.top}px`);
  root.style.setProperty('--safe-right', `${safeArea.right}px`);
  // The keyboard lies over the system's bar.
  root.style.setProperty('--safe-bottom', `${Math.max(0, safeArea.bottom - keyboardHeight)}px`);
  root.style.setProperty('--safe-left', `${safeArea.left}px`);
  root.style.setProperty('--keyboard-height', `${keyboardHeight}px`);
}
