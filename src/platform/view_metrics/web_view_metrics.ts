import { ValueNotifier } from '#/toolkit/change_notifier';
import type { ViewMetricsValue } from './view_metrics';

/** Measures an unseen element that is as thick at its edges as the system's bars: the browser tells that in no other way. */
export class WebViewMetrics extends ValueNotifier<ViewMetricsValue> {
  constructor() {
    const probe = createProbe();
    document.body.append(probe);
    super(measure(probe));
    const update = () => {
      this.value = measure(probe);
    };
    new ResizeObserver(update).observe(probe, { box: 'border-box' });
    window.visualViewport?.addEventListener('resize', update);
    window.addEventListener('resize', update);
  }
}

function measure(probe: HTMLElement): ViewMetricsValue {
  const style = getComputedStyle(probe);
  return {
    safeArea: {
      top: Number.parseFloat(style.paddingTop),
      right: Number.parseFloat(style.paddingRight),
      bottom: Number.parseFloat(style.paddingBottom),
      left: Number.parseFloat(style.paddingLeft),
    },
    keyboardHeight: keyboardHeight(),
  };
}

function createProbe(): HTMLElement {
  const probe = document.createElement('div');
  probe.ariaHidden = 'true';
  Object.assign(probe.style, {
    position: 'fixed',
    visibility: 'hidden',
    pointerEvents: 'none',
    boxSizing: 'content-box',
    width: '1px',
    height: '1px',
    paddingTop: 'env(safe-area-inset-top, 0px)',
    paddingRight: 'env(safe-area-inset-right, 0px)',
    paddingBottom: 'env(safe-area-inset-bottom, 0px)',
    paddingLeft: 'env(safe-area-inset-left, 0px)',
  });
  return probe;
}

/** The keyboard covers the page without making it smaller; only the part that is seen shrinks. */
function keyboardHeight(): number {
  const seen = window.visualViewport;
  if (!seen) {
    return 0;
  }
  return Math.max(0, Math.round(document.documentElement.clientHeight - seen.height * seen.scale));
}
